/** Params of the `create_zurava` screen. */
export interface CreateZuravaParams {
  /** Shows the steps to create a Zurava. */
  createNewZurava?: boolean;
  /** Doesn't offer to join a Zurava instead. */
  disableJoin?: boolean;
  /** Name of the Zurava that the user has just joined. Only the last step is shown. */
  joinZurava?: string;
  orgId?: string;
}

export type OnboardingParams = {
  loading_zurava: undefined;
  join_zurava: undefined;
  create_zurava: CreateZuravaParams | undefined;
};
