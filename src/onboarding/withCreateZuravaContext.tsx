/*
 * Wraps a screen in a context that carries the state of the creation steps and the functions that
 * advance them. The set-up step stores the name and visibility, then either creates a personal
 * Zurava directly or moves on to the collaborators. The later creation combines the stored data
 * with the people who haven't been unchecked.
 */
import type { RouteProp } from '@react-navigation/native';
import { type ComponentType, useState } from 'react';
import { getState } from '@/services/storeAccess';
import { type DomainVisibilitySetting, OrgSetUpType } from '@/state/organization/organizationEnums';
import { createOrgStartedDocument, createZurava } from '@/state/organization/organizationSlice';
import { useAppDispatch } from '@/state/storeHooks';
import {
  CreateZuravaContext,
  type CreateZuravaContextValue,
  type DataCreateZurava,
  ProcessBarCreateZuravaType,
} from './createZuravaContext';
import type { CreateZuravaParams, OnboardingParams } from './createZuravaParams';
import { selectedInvitees } from './selectedInvitees';

/**
 * With `joinZurava`, the steps begin at the end and the data holds only a name. Having no
 * settings, it can't trigger a creation.
 */
function useCreateZurava(paramsProps: CreateZuravaParams): CreateZuravaContextValue {
  const dispatch = useAppDispatch();
  const { joinZurava } = paramsProps;
  const [process, setProcess] = useState<ProcessBarCreateZuravaType>(
    joinZurava ? ProcessBarCreateZuravaType.FINISH : ProcessBarCreateZuravaType.SET_UP_ZURAVA,
  );
  const [userDisable, setUserDisable] = useState<string[]>([]);
  const [dataCreateZurava, setData] = useState<DataCreateZurava | undefined>(
    joinZurava ? { name: joinZurava } : undefined,
  );

  // Reads the people from the store at the moment of the call, so additions made during the invite
  // step count. With three people listed and one unchecked, two become members. With none left,
  // `members` is omitted entirely.
  const create = (zurava: DataCreateZurava | undefined, hasMembers: boolean) => {
    if (!zurava?.settings) return;
    const people = hasMembers ? selectedInvitees(getState().organization.usersSameDomain, userDisable) : [];
    const members = people.map(({ email }) => ({ email, role: 'MEMBER' as const }));
    dispatch(
      createZurava({
        name: zurava.name,
        settings: zurava.settings,
        ...(members.length > 0 && { members }),
        // Runs only after success, because the first document needs the id of the new Zurava.
        callbackSuccess: (orgId) => dispatch(createOrgStartedDocument({ orgId })),
      }),
    );
  };

  return {
    process,
    setProcess,
    userDisable,
    setUserDisable,
    // Toggles one person: with "a" unchecked, passing "a" gives an empty list and passing "b"
    // gives "b", "a". Since the unchecked are recorded, newly listed people are invited by
    // default.
    controlUserDisable: (id) =>
      setUserDisable((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [id, ...ids])),
    dataCreateZurava,
    // The new data is passed to `create` directly, because `dataCreateZurava` still has its old
    // value until the next render.
    handleNextSetupZurava(name: string, purpose: OrgSetUpType, domainVisibility: DomainVisibilitySetting) {
      const zurava = { name, settings: { domainVisibility } };
      setData(zurava);
      // A personal Zurava needs no other members.
      if (purpose === OrgSetUpType.PERSONAL) create(zurava, false);
      else setProcess(ProcessBarCreateZuravaType.ADD_COLLABORATORS);
    },
    handleCreateZurava: (hasMembers) => create(dataCreateZurava, hasMembers),
    paramsProps,
  };
}

/** Keeps the input as long as the screen is open, so that the user can retry after an error. */
export const withCreateZuravaContext = (Screen: ComponentType) =>
  function ScreenWithSteps({ route }: { route: RouteProp<OnboardingParams, 'create_zurava'> }) {
    // Missing route params count as empty, which starts at the set-up step.
    return (
      <CreateZuravaContext value={useCreateZurava(route.params ?? {})}>
        <Screen />
      </CreateZuravaContext>
    );
  };
