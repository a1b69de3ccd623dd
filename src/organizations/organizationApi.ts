/*
 * Turns the GraphQL operations of organizationGraphql into typed request functions for the sagas.
 * Reads go through `query` and changes through `mutate`, and callers take the result from `data`.
 * The type arguments describe the responses by hand, and the compiler doesn't compare them with
 * the selected fields, so a changed selection needs a matching change here. Errors aren't caught
 * here, so they reach the caller.
 */
import type { DocumentNode } from 'graphql';
import { clientCustomHeader } from '@/services/graphql/graphqlClient';
import { mutate, query } from '@/services/requests/calls';
import type { InvitationTokenStatus } from '@/state/organization/organizationEnums';
import type {
  InvitablePerson,
  NewZurava,
  OrganizationCanJoin,
  SuggestedOrganization,
} from '@/state/organization/organizationSlice';
import type { BasicResponse, OrganizationData, OrgSelect, TeamData } from '@/state/records';
import * as operations from './organizationGraphql';

/**
 * Matches the small selection of `GET_LAST_ACCESSED_ORG_BY_URL`. Code that needs the name, URL or
 * teams has to use `getOrganizationByUrlApi` instead.
 */
type LastAccessedOrg = Pick<OrganizationData, '_id' | 'payment'>;

interface InvitationCheck {
  email: string;
  status: InvitationTokenStatus;
  metadata?: { orgUrl?: string; orgName?: string };
}

/** `orgData` can be missing in a successful response. */
interface Found<Organization> {
  orgData?: Organization;
}

/** The server may return null instead of an empty list. */
async function fetchOrganizations(operation: DocumentNode) {
  const { data } = await query<{ orgsOfUser?: OrgSelect[] }>(operation);
  // Missing data stays undefined, while `{ orgsOfUser: null }` becomes `{ orgsOfUser: [] }`.
  // getOrganizationSaga depends on this difference: it treats the first as a failure and the
  // second as a user without Zuravas.
  return { data: data && { orgsOfUser: data.orgsOfUser ?? [] } };
}

export const getOrganizationApi = () => fetchOrganizations(operations.GET_ORG_LISTS);

/**
 * The operation selects only `_id` and the payment type, so the entries lack the name, URL, teams
 * and role that `OrgSelect` would allow.
 */
export const getPlansOfOrganizationsApi = () => fetchOrganizations(operations.GET_ORG_PLANS);

export const getOrganizationByUrlApi = (url: string) =>
  query<{ getOrganizationByUrl: Found<OrganizationData> }>(operations.GET_ORG_BY_URL, { url });

export const getLastAccessedOrgByUrlApi = (url: string) =>
  query<{ getOrganizationByUrl: Found<LastAccessedOrg> }>(operations.GET_LAST_ACCESSED_ORG_BY_URL, { url });

export const getOrganizationByIdApi = (orgId: string) =>
  query<{ getOrganizationById: Found<OrganizationData> }>(operations.GET_ORG_BY_ID, { orgId });

export const getTeamByIdApi = (teamId: string) => query<{ team: TeamData }>(operations.GET_TEAM_BY_ID, { teamId });

export const getMainOrganizationCanJoinApi = () =>
  query<{ getMainOrganizationCanJoin?: OrganizationCanJoin }>(operations.GET_MAIN_ORGANIZATION_CAN_JOIN);

export const getSuggestedOrgListOfUserApi = () =>
  query<{ getSuggestedOrgListOfUser?: SuggestedOrganization[] }>(operations.GET_SUGGESTED_ZURAVA_LIST_OF_USER);

export const createZuravaApi = (organization: NewZurava) =>
  mutate<{ createOrganization: { organization: OrganizationData } }>(operations.CREATE_ORGANIZATION, { organization });

export const getUsersSameDomainApi = () =>
  query<{ getUsersSameDomain: InvitablePerson[] }>(operations.GET_USERS_SAME_DOMAIN);

/** The token needs the contacts scope. Otherwise, the server responds with status code 403. */
export const getGoogleContactsApi = (accessToken: string) =>
  query<{ getGoogleContacts: Omit<InvitablePerson, '_id'>[] }>(operations.GET_GOOGLE_CONTACTS, { accessToken });

export const sendRequestJoinOrgApi = (orgId: string) =>
  mutate<{ sendRequestJoinOrg: { requestData?: { _id: string } } }>(operations.SEND_REQUEST_JOIN_ORG, { orgId });

export const joinOrganizationApi = (orgId: string) =>
  mutate<{ joinOrganization?: { organization?: OrganizationData } }>(operations.JOIN_ORGANIZATION, {
    orgId,
  });

/**
 * acceptInviteSaga only needs to know that this call succeeded, and ignores the Zurava in the
 * response.
 */
export const acceptInviteApi = (orgId: string) => mutate(operations.ACCEPT_INVITE, { orgId });

/**
 * Goes through a client from `clientCustomHeader` instead of the `query` helper, so the caller
 * gets the result of that client directly.
 */
export const inviteOrgVerificationApi = (token: string) =>
  clientCustomHeader('', '').query<{ verifyNewUserInvitationToken: InvitationCheck }>({
    query: operations.VERIFY_NEW_USER_INVITATION_TOKEN,
    variables: { token },
  });

export const hideInformMyDocumentModalApi = (orgId: string) =>
  mutate<{ hideInformMyDocumentModal: BasicResponse }>(operations.HIDE_INFORM_MY_DOCUMENT_MODAL, { orgId });
