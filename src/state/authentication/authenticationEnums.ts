/** Progress of choosing the workspace after sign-in. */
export const LoadingGetLastAccessedOrgState = {
  START: 'START',
  INPROGRESS: 'INPROGRESS',
  FINISHED: 'FINISHED',
} as const;
export type LoadingGetLastAccessedOrgState =
  (typeof LoadingGetLastAccessedOrgState)[keyof typeof LoadingGetLastAccessedOrgState];

/** How the user came to sign in, for tracking. */
export const Flow = {
  Direct: 'Direct',
  Google: 'Google',
  ShareExtension: 'ShareExtension',
  TemplateLink: 'TemplateLink',
} as const;
export type Flow = (typeof Flow)[keyof typeof Flow];

export const RatingModalStatus = {
  NEVER_INTERACT: 'NEVER_INTERACT',
  OPEN: 'OPEN',
  HIDE: 'HIDE',
} as const;
export type RatingModalStatus = (typeof RatingModalStatus)[keyof typeof RatingModalStatus];
