/*
 * Picks the workspace for a file from another app and calls callbackSuccess once the upload can go
 * on. selectWorkspaceBeforeUploadSaga loads the memberships, the premium IDs and the user in turn
 * and passes them to chooseUploadWorkspace, which decides without side effects. A Zurava is then
 * selected by its URL and the personal workspace by an undefined organization, while the current
 * one needs no change. Errors thrown on the way still lead to callbackSuccess.
 */
import { delay, put, race, take } from 'redux-saga/effects';
import { getOrganizationApi, getPlansOfOrganizationsApi } from '@/organizations/organizationApi';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { retryBriefly } from '@/services/requests/runMutation';
import { getDomainFromEmail } from '@/services/texts/textHelpers';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import {
  authenticationSuccess,
  type selectWorkspaceBeforeUpload,
  setFinishedSetZurava,
  setOrgSelect,
  updateDefaultWorkspace,
} from '@/state/authentication/authenticationSlice';
import { PLAN_TYPE } from '@/state/organization/organizationEnums';
import { setSelectedOrganizationByUrl } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect, UserData } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { queryUserToSelectWorkspace } from './authenticationApi';

const CHOICE_DELAY_MS = 500;
/**
 * Upper limit for the wait, so that an upload isn't held back forever if no renewal succeeds.
 */
const RENEWAL_TIMEOUT_MS = 10_000;
const FAILURE = 'Something went wrong. Please try again!';

type UploadWorkspace =
  | { kind: 'personal' }
  | { kind: 'current' }
  | { kind: 'zurava'; organization: OrganizationData; becomesDefault: boolean };

/**
 * An organization that wasn't found means the current workspace, and becomesDefault is then
 * dropped.
 */
const zurava = (organization: OrganizationData | undefined, becomesDefault: boolean): UploadWorkspace =>
  organization ? { kind: 'zurava', organization, becomesDefault } : { kind: 'current' };

const findByDomain = (organizations: OrganizationData[], { email, isPopularDomain }: Partial<UserData>) => {
  const domain = getDomainFromEmail(email);
  // The organization's domain may be the longer one: 'mail.fernhill.example' matches a user at
  // 'fernhill.example', but not the other way round.
  return isPopularDomain || !domain ? undefined : organizations.find((each) => each.domain?.includes(domain));
};

const organizationsOf = (memberships: OrgSelect[] = []) =>
  memberships.flatMap(({ organization }) => organization ?? []);

/** Returns no IDs if the service doesn't report the plans. */
async function findPremiumIds() {
  // A failure becomes undefined and then an empty list, so the last rule of chooseUploadWorkspace
  // takes the first organization.
  const answer = await getPlansOfOrganizationsApi().catch(() => undefined);
  return organizationsOf(answer?.data?.orgsOfUser).flatMap(({ _id, payment }) =>
    payment?.type === PLAN_TYPE.PREMIUM ? _id : [],
  );
}

/**
 * Chooses the workspace for a file from outside the app. The first matching rule wins; the default is the current one.
 */
export function chooseUploadWorkspace(
  organizations: OrganizationData[],
  premiumIds: string[],
  user: Partial<UserData>,
): UploadWorkspace {
  const defaultWorkspace = user.setting?.defaultWorkspace;
  // A default that is no longer in the list ends the search with the current workspace; the later
  // rules aren't tried.
  if (defaultWorkspace) {
    return zurava(
      organizations.find(({ _id }) => _id === defaultWorkspace),
      false,
    );
  }
  if (user.payment?.type === PLAN_TYPE.PROFESSIONAL) return { kind: 'personal' };
  const ofDomain = findByDomain(organizations, user);
  if (ofDomain) return zurava(ofDomain, false);
  if (user.lastAccessedOrgUrl) {
    return zurava(
      organizations.find(({ url }) => url === user.lastAccessedOrgUrl),
      true,
    );
  }
  const premium = organizations.find(({ _id }) => premiumIds.includes(_id));
  // With organizations 1, 2 and 3 and the premium ID 3, this gives 3. Without premium IDs it gives
  // 1, and without organizations the current workspace.
  return zurava(premium ?? organizations[0], true);
}

export function* selectWorkspaceBeforeUploadSaga({ payload }: ReturnType<typeof selectWorkspaceBeforeUpload>) {
  const { callbackSuccess } = payload;
  if (!(yield* typedSelect(getCurrentUserId))) {
    callbackSuccess?.();
    return;
  }
  try {
    const { data } = yield* retryBriefly(() => typedCall(getOrganizationApi));
    const organizations = organizationsOf(data?.orgsOfUser);
    const premiumIds = yield* typedCall(findPremiumIds);
    const { user } = (yield* retryBriefly(() => typedCall(queryUserToSelectWorkspace))).verifyToken;
    yield delay(CHOICE_DELAY_MS);
    const choice = chooseUploadWorkspace(organizations, premiumIds, user);
    if (choice.kind === 'zurava') {
      const { url, _id } = choice.organization;
      yield put(
        setSelectedOrganizationByUrl({
          lastAccessedOrgUrl: url,
          // Without the plan: with a paid one, the selected workspace would be kept.
          callbackSuccess: () => callbackSuccess?.(),
          // callbackSuccess isn't called here, so a failed selection doesn't let the upload go on.
          callbackFailure: (code) => handleError({ error: { code }, customMessage: FAILURE }),
        }),
      );
      // Applies to the last used, premium or first Zurava, but not to one found as the default or
      // by domain.
      if (choice.becomesDefault) yield put(updateDefaultWorkspace({ orgId: _id }));
      return;
    }
    if (choice.kind === 'personal') {
      yield put(setOrgSelect({ org: undefined }));
      yield put(setFinishedSetZurava(true));
    }
    callbackSuccess?.();
  } catch (error) {
    // Wait until the expired session is renewed. Sign-out cancels this saga.
    if (extractError(error).code === ERROR_CODE.UNAUTHORIZED) {
      // Whichever comes first ends the wait. The choice isn't tried again afterwards.
      yield race([take(authenticationSuccess.type), delay(RENEWAL_TIMEOUT_MS)]);
    }
    // Upload to the current workspace rather than losing the file.
    callbackSuccess?.();
  }
}
