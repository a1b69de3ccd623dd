import { client, clientCustomHeader } from '@/services/graphqlClient';
import type { InvitationTokenStatus } from '@/state/organization/organizationEnums';
import type {
  InvitablePerson,
  NewZurava,
  OrganizationCanJoin,
  SuggestedOrganization,
} from '@/state/organization/organizationSlice';
import type { BasicResponse, OrganizationData, OrgSelect, TeamData } from '@/state/records';
import {
  ACCEPT_INVITE,
  CREATE_ORGANIZATION,
  GET_GOOGLE_CONTACTS,
  GET_LAST_ACCESSED_ORG_BY_URL,
  GET_MAIN_ORGANIZATION_CAN_JOIN,
  GET_ORG_BY_ID,
  GET_ORG_BY_URL,
  GET_ORG_LISTS,
  GET_SUGGESTED_ZURAVA_LIST_OF_USER,
  GET_TEAM_BY_ID,
  GET_USERS_SAME_DOMAIN,
  HIDE_INFORM_MY_DOCUMENT_MODAL,
  JOIN_ORGANIZATION,
  SEND_REQUEST_JOIN_ORG,
  VERIFY_NEW_USER_INVITATION_TOKEN,
} from './organizationOperations';

type LastAccessedOrg = Pick<OrganizationData, '_id' | 'payment'>;

interface InvitationCheck {
  email: string;
  status: InvitationTokenStatus;
  metadata?: { orgUrl?: string; orgName?: string } | null;
}

/** The answer may lack the record without being a failure. */
interface Found<Organization> {
  orgData?: Organization | null;
}

export const getOrganizationApi = () => client.query<{ orgsOfUser: OrgSelect[] }>({ query: GET_ORG_LISTS });

export const getOrganizationByUrlApi = (url: string) =>
  client.query<{ getOrganizationByUrl: Found<OrganizationData> }>({ query: GET_ORG_BY_URL, variables: { url } });

export const getLastAccessedOrgByUrlApi = (url: string) =>
  client.query<{ getOrganizationByUrl: Found<LastAccessedOrg> }>({
    query: GET_LAST_ACCESSED_ORG_BY_URL,
    variables: { url },
  });

export const getOrganizationByIdApi = (orgId: string) =>
  client.query<{ getOrganizationById: Found<OrganizationData> }>({ query: GET_ORG_BY_ID, variables: { orgId } });

export const getTeamByIdApi = (teamId: string) =>
  client.query<{ team: TeamData }>({ query: GET_TEAM_BY_ID, variables: { teamId } });

export const getMainOrganizationCanJoinApi = () =>
  client.query<{ getMainOrganizationCanJoin?: OrganizationCanJoin | null }>({ query: GET_MAIN_ORGANIZATION_CAN_JOIN });

export const getSuggestedOrgListOfUserApi = () =>
  client.query<{ getSuggestedOrgListOfUser?: SuggestedOrganization[] | null }>({
    query: GET_SUGGESTED_ZURAVA_LIST_OF_USER,
  });

export const createZuravaApi = (organization: NewZurava) =>
  client.mutate<{ createOrganization: { organization: OrganizationData } }>({
    mutation: CREATE_ORGANIZATION,
    variables: { organization },
  });

export const getUsersSameDomainApi = () =>
  client.query<{ getUsersSameDomain: InvitablePerson[] }>({ query: GET_USERS_SAME_DOMAIN });

/** The token needs the contacts scope; without it the service answers with status code 403. */
export const getGoogleContactsApi = (accessToken: string) =>
  client.query<{ getGoogleContacts: Omit<InvitablePerson, '_id'>[] }>({
    query: GET_GOOGLE_CONTACTS,
    variables: { accessToken },
  });

export const sendRequestJoinOrgApi = (orgId: string) =>
  client.mutate<{ sendRequestJoinOrg: { requestData?: { _id: string } | null } }>({
    mutation: SEND_REQUEST_JOIN_ORG,
    variables: { orgId },
  });

export const joinOrganizationApi = (orgId: string) =>
  client.mutate<{ joinOrganization?: { organization?: OrganizationData | null } | null }>({
    mutation: JOIN_ORGANIZATION,
    variables: { orgId },
  });

export const acceptInviteApi = (orgId: string) => client.mutate({ mutation: ACCEPT_INVITE, variables: { orgId } });

export const inviteOrgVerificationApi = (token: string) =>
  clientCustomHeader('', '').query<{ verifyNewUserInvitationToken: InvitationCheck }>({
    query: VERIFY_NEW_USER_INVITATION_TOKEN,
    variables: { token },
  });

export const hideInformMyDocumentModalApi = (orgId: string) =>
  client.mutate<{ hideInformMyDocumentModal: BasicResponse }>({
    mutation: HIDE_INFORM_MY_DOCUMENT_MODAL,
    variables: { orgId },
  });
