import { createContext } from 'react';
import type { DomainVisibilitySetting, OrgSetUpType } from '@/state/organization/organizationEnums';
import type { CreateZuravaParams } from './createZuravaParams';

export const ProcessBarCreateZuravaType = {
  SET_UP_ZURAVA: 'set_up_zurava',
  ADD_COLLABORATORS: 'add_collaborators',
  FINISH: 'finish',
} as const;
export type ProcessBarCreateZuravaType = (typeof ProcessBarCreateZuravaType)[keyof typeof ProcessBarCreateZuravaType];

export interface DataCreateZurava {
  name: string;
  /** Absent for a Zurava that exists already. */
  settings?: { domainVisibility: DomainVisibilitySetting };
}

/** What the steps of "create_zurava" share. */
export interface CreateZuravaContextValue {
  process: ProcessBarCreateZuravaType;
  setProcess(process: ProcessBarCreateZuravaType): void;
  /** The ids of people on the invite list who aren't to be invited. */
  userDisable: string[];
  setUserDisable(ids: string[]): void;
  controlUserDisable(id: string): void;
  dataCreateZurava?: DataCreateZurava;
  handleNextSetupZurava(name: string, purpose: OrgSetUpType, domainVisibility: DomainVisibilitySetting): void;
  handleCreateZurava(hasMembers: boolean): void;
  paramsProps: CreateZuravaParams;
}

const nothing = () => {};

export const CreateZuravaContext = createContext<CreateZuravaContextValue>({
  process: ProcessBarCreateZuravaType.SET_UP_ZURAVA,
  setProcess: nothing,
  userDisable: [],
  setUserDisable: nothing,
  controlUserDisable: nothing,
  handleNextSetupZurava: nothing,
  handleCreateZurava: nothing,
  paramsProps: {},
});
