/*
 * Defines the context through which the steps of creating a Zurava share their progress, the
 * entered data and the actions that move on. The steps read values and call functions from it,
 * while the state behind them belongs to whoever provides it.
 */
import { createContext } from 'react';
import type { DomainVisibilitySetting, OrgSetUpType } from '@/state/organization/organizationEnums';
import type { CreateZuravaParams } from './createZuravaParams';

/**
 * The object and the type below share a name, so one import serves both as values and as the union
 * of the three strings.
 */
export const ProcessBarCreateZuravaType = {
  SET_UP_ZURAVA: 'set_up_zurava',
  ADD_COLLABORATORS: 'add_collaborators',
  FINISH: 'finish',
} as const;
export type ProcessBarCreateZuravaType = (typeof ProcessBarCreateZuravaType)[keyof typeof ProcessBarCreateZuravaType];

export interface DataCreateZurava {
  name: string;
  /** Undefined for an existing Zurava. */
  settings?: { domainVisibility: DomainVisibilitySetting };
}

/** Shared by the steps of the `create_zurava` screen. */
export interface CreateZuravaContextValue {
  process: ProcessBarCreateZuravaType;
  setProcess(process: ProcessBarCreateZuravaType): void;
  /** IDs of people on the invite list who are unticked. */
  userDisable: string[];
  setUserDisable(ids: string[]): void;
  controlUserDisable(id: string): void;
  dataCreateZurava?: DataCreateZurava;
  handleNextSetupZurava(name: string, purpose: OrgSetUpType, domainVisibility: DomainVisibilitySetting): void;
  handleCreateZurava(hasMembers: boolean): void;
  paramsProps: CreateZuravaParams;
}

const nothing = () => {};

/**
 * These defaults apply only without a provider: the first step is current, nobody is unticked and
 * every action does nothing.
 */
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
