/*
 * Stores the user's organizations, the suggested ones and the people to invite, and declares the
 * triggers for loading and changing them. Triggers don't alter this state: results enter it
 * through the slice's own actions. A load of the main list starts with `getOrganizationRequest`
 * and ends with either `setOrganizations` or `getOrganizationFailure`, which both clear `loading`.
 */
import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';
import type { OrganizationData, OrgSelect, TeamData } from '../records';
import type { DomainVisibilitySetting, JoinOrganizationStatus } from './organizationEnums';

/** The main Zurava of the user's email domain. */
export interface OrganizationCanJoin {
  _id: string;
  name: string;
  avatarRemoteId?: string;
  /**
   * Optional, so code that depends on the status must handle undefined too.
   */
  joinStatus?: JoinOrganizationStatus;
}

export interface SuggestedOrganization {
  _id: string;
  name: string;
  avatarRemoteId?: string;
  url?: string;
  domain?: string;
  isMainOrgOfUser?: boolean;
  totalMember?: number;
  settings?: { domainVisibility?: DomainVisibilitySetting };
  status?: JoinOrganizationStatus;
  members?: { _id: string; name: string; avatarRemoteId?: string }[];
}

/** A user who can be invited while a Zurava is being set up. */
export interface InvitablePerson {
  /** The email address if the person comes from the address book. */
  _id: string;
  name?: string;
  email: string;
  avatarRemoteId?: string;
  status?: string;
}

export interface OrganizationState {
  /**
   * Belongs to the main list only. The reducers for suggestions and people leave it alone.
   */
  loading: boolean;
  organizations: OrgSelect[];
  /**
   * Undefined until `setOrganizationCanJoin` runs. That action takes no undefined, so it can
   * replace the value but not clear it.
   */
  organizationCanJoin?: OrganizationCanJoin;
  suggestedOrgListOfUser: SuggestedOrganization[];
  /**
   * Each entry has an `_id`, which `setUsersSameDomain` fills in where the input lacks one.
   */
  usersSameDomain: InvitablePerson[];
  /** True while the workspace picker loads the chosen Zurava. */
  isChangingOrg: boolean;
  /** True if a new Zurava was requested but not confirmed yet. */
  isCreationOpen: boolean;
}

export const initialState: OrganizationState = {
  loading: false,
  organizations: [],
  organizationCanJoin: undefined,
  suggestedOrgListOfUser: [],
  usersSameDomain: [],
  isChangingOrg: false,
  isCreationOpen: false,
};

/**
 * The input form of `InvitablePerson`: the same fields, but the id may be missing.
 */
type PersonFromService = Omit<InvitablePerson, '_id'> & { _id?: string };

const organizationSlice = createAppSlice({
  name: 'organization',
  initialState,
  reducers: {
    // Keeps the present list, so it stays readable while a new one loads.
    getOrganizationRequest(state) {
      state.loading = true;
    },
    // Replaces the whole list and ends the loading state in one action, so no state exists with
    // the new list and `loading` still true.
    setOrganizations(state, { payload }: PayloadAction<OrgSelect[]>) {
      state.organizations = payload;
      state.loading = false;
    },
    // Leaves the list from the last successful load in place.
    getOrganizationFailure(state) {
      state.loading = false;
    },
    // Unlike `setOrganizations`, leaves `loading` untouched, so an update from elsewhere doesn't
    // end a load that is still running.
    setOrganizationList(state, { payload }: PayloadAction<OrgSelect[]>) {
      state.organizations = payload;
    },
    setOrganizationCanJoin(state, { payload }: PayloadAction<OrganizationCanJoin>) {
      state.organizationCanJoin = payload;
    },
    setSuggestedOrgListOfUser(state, { payload }: PayloadAction<SuggestedOrganization[]>) {
      state.suggestedOrgListOfUser = payload;
    },
    setUsersSameDomain(state, { payload }: PayloadAction<PersonFromService[] | undefined>) {
      // A missing payload empties the list. The id comes after the spread so that it overrides an
      // undefined one: `{ email: 'x' }` becomes `{ email: 'x', _id: 'x' }`. An existing id is
      // kept.
      state.usersSameDomain = (payload ?? []).map((person) => ({ ...person, _id: person._id ?? person.email }));
    },
    setIsChangingOrg(state, { payload }: PayloadAction<boolean>) {
      state.isChangingOrg = payload;
    },
    setIsCreationOpen(state, { payload }: PayloadAction<boolean>) {
      state.isCreationOpen = payload;
    },
  },
});

/**
 * These actions share the prefix 'organization/' with the triggers below. A trigger named like a
 * reducer would therefore also run that reducer, so the names must stay distinct.
 */
export const {
  getOrganizationRequest,
  setOrganizations,
  getOrganizationFailure,
  setOrganizationList,
  setOrganizationCanJoin,
  setSuggestedOrgListOfUser,
  setUsersSameDomain,
  setIsChangingOrg,
  setIsCreationOpen,
} = organizationSlice.actions;

export const organizationReducer = organizationSlice.reducer;

// Triggers, handled by the organization sagas.

export const getOrganization = createAction<{
  callbackSuccess?: (organizations: OrgSelect[]) => void;
  callbackFailure?: () => void;
}>('organization/getOrganization');

export const getOrganizationByUrl = createAction<{
  url: string;
  /**
   * Receives the selection directly, so the caller needn't read it from the store.
   */
  callbackSuccess?: (selection: OrgSelect) => void;
  callbackFailure?: () => void;
}>('organization/getOrganizationByUrl');

export const setSelectedOrganizationByUrl = createAction<{
  lastAccessedOrgUrl?: string;
  paymentType?: string;
  /**
   * The selection may be undefined even on success, so callbacks must handle that.
   */
  callbackSuccess?: (selection?: OrgSelect) => void;
  callbackFailure?: (errorCode?: string) => void;
}>('organization/setSelectedOrganizationByUrl');

export const refreshOrganizationByUrl = createAction<{ url: string }>('organization/refreshOrganizationByUrl');

export const getMainOrganizationCanJoin = createAction('organization/getMainOrganizationCanJoin');

/**
 * The payload itself is optional, so this can be dispatched without an argument.
 */
export const getSuggestedOrgListOfUser = createAction<{ callbackFailure?: () => void } | undefined>(
  'organization/getSuggestedOrgListOfUser',
);

export const getUsersSameDomain = createAction('organization/getUsersSameDomain');

export const getGoogleContacts = createAction<{
  accessToken: string;
  callbackSuccess?: () => void;
  /**
   * Gets a numeric status, unlike the callbacks in this file that get an optional error code
   * string.
   */
  callbackFailure?: (status: number) => void;
}>('organization/getGoogleContacts');

export interface NewZurava {
  name: string;
  settings: { domainVisibility: DomainVisibilitySetting };
  /**
   * The literal type admits no other role, so passing one fails at compile time.
   */
  members?: { email: string; role: 'MEMBER' }[];
}

/**
 * The callbacks sit beside the data of the new Zurava in one flat payload, so they have to be
 * separated from it before the data is sent anywhere.
 */
export const createZurava = createAction<
  NewZurava & { callbackSuccess?: (orgId: string) => void; callbackFailure?: () => void }
>('organization/createZurava');

export const createOrgStartedDocument = createAction<{ orgId: string }>('organization/createOrgStartedDocument');

export const sendRequestJoinOrg = createAction<{ orgId: string; callbackSuccess?: () => void }>(
  'organization/sendRequestJoinOrg',
);

/**
 * The organization may be missing in the callback, so callers can't rely on its fields.
 */
export const joinOrg = createAction<{ orgId: string; callbackSuccess?: (organization?: OrganizationData) => void }>(
  'organization/joinOrg',
);

export const acceptInvite = createAction<{ orgId: string; callbackSuccess?: () => void }>('organization/acceptInvite');

/**
 * Has no callbacks, so the caller gets no direct word of the outcome. `getTeamsById` hands over
 * its team instead.
 */
export const getTeamsByOrgUrl = createAction<{ url: string }>('organization/getTeamsByOrgUrl');

export const getTeamsById = createAction<{
  id: string;
  callbackSuccess?: (team: TeamData) => void;
}>('organization/getTeamsById');

export const hideInformMyDocumentModal = createAction<{ orgId: string }>('organization/hideInformMyDocumentModal');

/**
 * Its success callback carries no team, while a failure may bring an error code.
 */
export const getTeamByIdFromDeeplink = createAction<{
  teamId: string;
  callbackSuccess?: () => void;
  callbackFailure?: (errorCode?: string) => void;
}>('organization/getTeamByIdFromDeeplink');
