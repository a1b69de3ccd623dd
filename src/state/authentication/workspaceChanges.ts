import type { PayloadAction } from '@reduxjs/toolkit';
import type { OrgSelect, TeamData } from '../records';
import type { LoadingGetLastAccessedOrgState } from './authenticationEnums';
import type { AuthenticationState } from './authenticationState';

/** The Zurava and team that the person works in. */
export const workspaceChanges = {
  /** Selects a workspace; the lists of documents and folders start anew. */
  setOrgSelect(state: AuthenticationState, { payload }: PayloadAction<{ org?: OrgSelect }>) {
    state.organizationSelect = payload.org;
    state.hasChosenWorkspace = true;
  },
  /** The next check of the session chooses the workspace as after a sign-in. */
  reopenWorkspaceChoice(state: AuthenticationState) {
    state.hasChosenWorkspace = false;
  },
  /** Renews the record of the selected workspace; the lists stay. */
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
