import { createDeepEqualSelector, createFieldSelector } from '../createDeepEqualSelector';
import type { OrganizationData, UserData } from '../records';
import type { RootState } from '../rootReducer';
import { isUserInNewAuthenTestingScope } from './newSignUpRule';

export type CurrentUser = Partial<UserData> & { isPersonal: true; userId?: string };

/** The current workspace. `_id` is the user's ID in the personal workspace, otherwise the Zurava's. */
export type CurrentOrgUser =
  | (CurrentUser & { role?: undefined })
  | (OrganizationData & { role?: string; isPersonal: false; userId?: string; email?: string });

export const getFetchTokenSuccessState = createFieldSelector((state) => state.authentication.fetchTokenSuccess);
export const getErrorAuthentication = createFieldSelector((state) => state.authentication.error);
export const getRefreshTokenState = createFieldSelector((state) => state.authentication.refreshToken);
export const getAccessToken = createFieldSelector((state) => state.authentication.accessToken);
export const getXmb = createFieldSelector((state) => state.authentication.xmb);
export const getCurrentUserId = createFieldSelector((state) => state.authentication.currentUser._id);

const asPersonalWorkspace = (user: Partial<UserData>): CurrentUser => ({ ...user, isPersonal: true, userId: user._id });

export const getCurrentUser = createDeepEqualSelector(
  [(state: RootState) => state.authentication.currentUser],
  asPersonalWorkspace,
);

export const getCurrentOrgUser = createDeepEqualSelector(
  [
    (state: RootState) => state.authentication.currentUser,
    (state: RootState) => state.authentication.organizationSelect,
  ],
  (user, selection): CurrentOrgUser =>
    selection?.organization
      ? {
          ...selection.organization,
          role: selection.role,
          isPersonal: false,
          userId: user._id,
          email: user.email,
        }
      : asPersonalWorkspace(user),
);

export const getOrgSelect = createFieldSelector((state) => state.authentication.organizationSelect);
/**
 * Returns the record of the selected Zurava, which knows the user's current role in the team. The selected copy is only
 * used for a team that the user has just joined.
 */
export const getTeamSelected = createFieldSelector(
  ({ authentication: { organizationSelect, teamSelected } }) =>
    organizationSelect?.organization?.teams?.find(({ _id }) => _id === teamSelected?._id) ?? teamSelected,
);
export const getDropboxToken = createFieldSelector((state) => state.authentication.dropboxToken);
export const getDropboxEmail = createFieldSelector((state) => state.authentication.dropboxEmail);
export const getGoogleDriveToken = createFieldSelector((state) => state.authentication.googleAccessToken);
export const getGoogleDriveEmail = createFieldSelector((state) => state.authentication.googleEmail);
export const getNotificationStatusState = createFieldSelector(
  (state) => state.authentication.currentUser.notificationStatus,
);
export const getUserSignatureSignedUrlsState = createFieldSelector(
  (state) => state.authentication.userSignatureSignedUrls,
);
export const getLoadingSyncSignatureState = createFieldSelector((state) => state.authentication.loadingSyncSignature);
export const getRatingMetaDataState = createFieldSelector(
  (state) => state.authentication.currentUser.metadata?.rating?.mobileFeedbackModalStatus ?? undefined,
);
export const getFinishedSetZurava = createFieldSelector((state) => state.authentication.finishedSetZurava);
/** True if the user has to create or join a first Zurava. Older accounts without one use their personal workspace. */
export const getIsNewcomer = createFieldSelector(
  ({ authentication: { currentUser } }) => Boolean(currentUser._id) && isUserInNewAuthenTestingScope(currentUser),
);
/** True once it is known which workspace new documents belong to. Newcomers need a Zurava first. */
export const getIsWorkspaceReady = createFieldSelector(
  (state) => state.authentication.finishedSetZurava && !getIsNewcomer(state),
);
export const getCurrentUserEmail = createFieldSelector((state) => state.authentication.currentUser.email);
export const getTeams = createFieldSelector(
  (state) => state.authentication.organizationSelect?.organization?.teams ?? undefined,
);

/** Searches the teams of all the user's Zuravas, not only the selected one. */
export const getTeamById = createDeepEqualSelector(
  [(state: RootState) => state.organization.organizations, (_state: RootState, teamId: string | undefined) => teamId],
  (memberships, teamId) =>
    memberships.flatMap(({ organization }) => organization?.teams ?? []).find((team) => team._id === teamId),
);

export const getLoadingGetLastAccessedOrg = createFieldSelector(
  (state) => state.authentication.loadingGetLastAccessedOrg,
);
export const getIdTokenState = createFieldSelector((state) => state.authentication.idToken);
export const getIsSignedInState = createFieldSelector((state) => state.authentication.isSignedIn);
