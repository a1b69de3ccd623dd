/** What "create_zurava" is opened for. */
export interface CreateZuravaParams {
  /** The steps of a creation. */
  createNewZurava?: boolean;
  /** Nothing to join instead is offered. */
  disableJoin?: boolean;
  /** The name of a Zurava that the person has just joined: only the last step shows. */
  joinZurava?: string;
  orgId?: string;
}

export type OnboardingParams = {
  loading_zurava: undefined;
  join_zurava: undefined;
  create_zurava: CreateZuravaParams | undefined;
};
