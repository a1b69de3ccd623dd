/*
 * Holds the GraphQL documents that organizationApi sends, plus two subscriptions about membership.
 * Documents that return a whole Zurava share one fragment, so the store gets the same basic shape
 * whether the Zurava was listed, opened, created or joined. `gql` parses the documents when the
 * module loads, and a document must contain the definition of any fragment it spreads. A field
 * that the server doesn't know makes it reject the whole operation.
 */
import { gql } from '@apollo/client';
import { BasicResponseData, OrganizationData, TeamData } from '@/services/graphql/fragments';

/**
 * Brings the definitions of both nested fragments with it, so a document that interpolates this
 * one needs neither of them again.
 */
const ZuravaWithTeams = gql`
  fragment ZuravaWithTeams on Organization {
    ...OrganizationData
    teams {
      ...TeamData
    }
  }
  ${OrganizationData}
  ${TeamData}
`;

/**
 * The entries already have the shape of `OrgSelect`, with the role beside the organization. The
 * queries by URL and ID return a bare organization, which has to pass through `toOrgSelect` first.
 */
export const GET_ORG_LISTS = gql`
  query orgsOfUser {
    orgsOfUser {
      organization {
        ...ZuravaWithTeams
      }
      role
    }
  }
  ${ZuravaWithTeams}
`;

/**
 * Not part of `GET_ORG_LISTS`: a server that doesn't reveal the plans rejects the whole query, and the list of Zuravas
 * must load anyway.
 */
export const GET_ORG_PLANS = gql`
  query plansOfOrgs {
    orgsOfUser {
      organization {
        _id
        payment {
          type
        }
      }
    }
  }
`;

export const GET_ORG_BY_URL = gql`
  query getOrganizationByUrl($url: String!) {
    getOrganizationByUrl(url: $url) {
      orgData {
        ...ZuravaWithTeams
        totalTeam
      }
    }
  }
  ${ZuravaWithTeams}
`;

/**
 * Shares its operation name with `GET_ORG_BY_URL` but selects far less. Code that refers to
 * operations by name, such as `refetchQueries` in Apollo, can't tell the two apart.
 */
export const GET_LAST_ACCESSED_ORG_BY_URL = gql`
  query getOrganizationByUrl($url: String!) {
    getOrganizationByUrl(url: $url) {
      orgData {
        _id
        payment {
          customerRemoteId
        }
      }
    }
  }
`;

export const GET_ORG_BY_ID = gql`
  query getOrganizationById($orgId: ID!) {
    getOrganizationById(orgId: $orgId) {
      orgData {
        ...ZuravaWithTeams
        totalTeam
      }
    }
  }
  ${ZuravaWithTeams}
`;

export const GET_TEAM_BY_ID = gql`
  query getTeamById($teamId: ID!) {
    team(teamId: $teamId) {
      ...TeamData
    }
  }
  ${TeamData}
`;

export const VERIFY_NEW_USER_INVITATION_TOKEN = gql`
  query verifyNewUserInvitationToken($token: String!) {
    verifyNewUserInvitationToken(token: $token) {
      email
      status
      metadata {
        orgUrl
        orgName
      }
    }
  }
`;

/**
 * Delivers results over time, so it has to be started with Apollo's `subscribe`, not with `query`
 * or `mutate`. The result has no `_id`; the subscriber knows it from `$orgId`.
 */
export const REMOVE_ORGANIZATION_MEMBER = gql`
  subscription removeOrgMember($orgId: ID!) {
    removeOrgMember(orgId: $orgId) {
      organization {
        url
        name
        domain
      }
    }
  }
`;

/**
 * Returns `orgId` with the role, so a subscriber can check which Zurava the role belongs to before
 * storing it.
 */
export const UPDATE_ORG_MEMBER_ROLE = gql`
  subscription updateOrgMemberRole($orgId: ID!) {
    updateOrgMemberRole(orgId: $orgId) {
      orgId
      role
    }
  }
`;

export const GET_MAIN_ORGANIZATION_CAN_JOIN = gql`
  query getMainOrganizationCanJoin {
    getMainOrganizationCanJoin {
      _id
      name
      avatarRemoteId
      joinStatus
    }
  }
`;

/**
 * `members` has at most four entries, so its length doesn't give the size of the Zurava.
 */
export const GET_SUGGESTED_ZURAVA_LIST_OF_USER = gql`
  query getSuggestedOrgListOfUser {
    getSuggestedOrgListOfUser {
      _id
      name
      avatarRemoteId
      url
      domain
      isMainOrgOfUser
      totalMember
      settings {
        domainVisibility
      }
      status
      members(options: { limit: 4 }) {
        _id
        name
        avatarRemoteId
      }
    }
  }
`;

/**
 * `$file` is nullable, so the document is valid without it: `createZuravaApi` passes only
 * `organization`.
 */
export const CREATE_ORGANIZATION = gql`
  mutation createOrganization($organization: CreateOrganizationInput!, $file: Upload) {
    createOrganization(organization: $organization, file: $file) {
      organization {
        ...ZuravaWithTeams
      }
    }
  }
  ${ZuravaWithTeams}
`;

export const GET_USERS_SAME_DOMAIN = gql`
  query getUsersSameDomain {
    getUsersSameDomain {
      _id
      name
      email
      avatarRemoteId
      status
    }
  }
`;

/**
 * Selects no `_id`, unlike `GET_USERS_SAME_DOMAIN`. Both results are stored with
 * `setUsersSameDomain`, so code that reads that list can't rely on an `_id`.
 */
export const GET_GOOGLE_CONTACTS = gql`
  query getGoogleContacts($accessToken: String!) {
    getGoogleContacts(accessToken: $accessToken) {
      name
      email
      avatarRemoteId
    }
  }
`;

export const SEND_REQUEST_JOIN_ORG = gql`
  mutation sendRequestJoinOrg($orgId: ID!) {
    sendRequestJoinOrg(orgId: $orgId) {
      requestData {
        _id
      }
    }
  }
`;

export const JOIN_ORGANIZATION = gql`
  mutation joinOrganization($orgId: ID!) {
    joinOrganization(orgId: $orgId) {
      organization {
        ...ZuravaWithTeams
      }
    }
  }
  ${ZuravaWithTeams}
`;

/**
 * The result is found under the field `acceptInvitationOrganization`, not under the operation
 * name, which has a different word order.
 */
export const ACCEPT_INVITE = gql`
  mutation acceptOrganizationInvitation($orgId: ID!) {
    acceptInvitationOrganization(orgId: $orgId) {
      organization {
        ...ZuravaWithTeams
      }
    }
  }
  ${ZuravaWithTeams}
`;

export const HIDE_INFORM_MY_DOCUMENT_MODAL = gql`
  mutation hideInformMyDocumentModal($orgId: ID!) {
    hideInformMyDocumentModal(orgId: $orgId) {
      ...BasicResponseData
    }
  }
  ${BasicResponseData}
`;
