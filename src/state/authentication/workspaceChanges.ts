import type { PayloadAction } from '@reduxjs/toolkit';
import type { OrgSelect, TeamData } from '../records';
import type { LoadingGetLastAccessedOrgState } from './authenticationEnums';
import type { AuthenticationState } from './authenticationState';

export const workspaceChanges = {
  /** Switches to another workspace. The lists of documents and folders are reset. */
  setOrgSelect(state: AuthenticationState, { payload: { org } }: PayloadAction<{ org?: OrgSelect }>) {
    // The selected team belongs to the previous Zurava.
    if (org?.organization?._id !== state.organizationSelect?.organization?._id) state.teamSelected = undefined;
    state.organizationSelect = org;
    state.hasChosenWorkspace = true;
  },
  /** Makes the next session check choose the workspace again, as after sign-in. */
  reopenWorkspaceChoice(state: AuthenticationState) {
    state.hasChosenWorkspace = false;
  },
  /** Updates the data of the current workspace, without resetting any lists. */
  setNewOrgSelect(state: AuthenticationState, { payload }: PayloadAction<{ org?: OrgSelect }>) {
    state.organizationSelect = payload.org;
  },
  setListTeam(state: AuthenticationState, { payload }: PayloadAction<TeamData[]>) {
    if (state.organizationSelect?.organization) state.organizationSelect.organization.teams = payload;
  },
  setTeamSelected(state: AuthenticationState, { payload }: PayloadAction<TeamData | undefined>) {
    state.teamSelected = payload;
  },
  setModeSelectTeam(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.modeSelectTeam = payload;
  },
  setFinishedSetZurava(state: AuthenticationState, { payload }: PayloadAction<boolean>) {
    state.finishedSetZurava = payload;
  },
  setLoadingGetLastAccessedOrg(state: AuthenticationState, { payload }: PayloadAction<LoadingGetLastAccessedOrgState>) {
    state.loadingGetLastAccessedOrg = payload;
  },
};
