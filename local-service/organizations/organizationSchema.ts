/**
 * Declares the GraphQL types and operations that `organizationResolvers` answers, and is handed
 * over there as its `schema`. FolderReference, Upload and BasicResponse are used but not declared
 * in this string, so it has to be combined with their declarations. GraphQL checks arguments
 * against it before a resolver runs: `domainVisibility` can't be anything but the three enum
 * values that `joinStatus` tells apart, or null. Output fields without an exclamation mark may be
 * left out by a resolver and then arrive as null, but an Organization without its `_id` is an
 * error. `members` takes options, which is why the views supply a function for it.
 */
export const organizationSchema = /* GraphQL */ `
  type Member { _id: ID name: String avatarRemoteId: String }
  input MemberOptions { limit: Int }
  type OrganizationPayment { type: String customerRemoteId: String }
  enum DomainVisibilitySetting { INVITE_ONLY VISIBLE_AUTO_APPROVE VISIBLE_NEED_APPROVE }
  type OrganizationSettings { domainVisibility: DomainVisibilitySetting }

  type Organization {
    _id: ID!
    name: String
    avatarRemoteId: String
    payment: OrganizationPayment
    url: String
    domain: String
    totalMember: Int
    isDefault: Boolean
    userRole: String
    folders: [FolderReference!]
    members(options: MemberOptions): [Member!]
    totalTeam: Int
    teams: [Team!]
  }

  type Team {
    _id: ID!
    name: String
    avatarRemoteId: String
    roleOfUser: String
    folders: [FolderReference!]
  }

  type Membership { organization: Organization role: String }
  type OrganizationData { orgData: Organization }
  type OrganizationPayload { organization: Organization }
  type JoinableOrganization { _id: ID name: String avatarRemoteId: String joinStatus: String }
  type SuggestedOrganization {
    _id: ID
    name: String
    avatarRemoteId: String
    url: String
    domain: String
    isMainOrgOfUser: Boolean
    totalMember: Int
    settings: OrganizationSettings
    status: String
    members(options: MemberOptions): [Member!]
  }
  type FoundUser { _id: ID name: String email: String! avatarRemoteId: String status: String }
  type GoogleContact { name: String email: String avatarRemoteId: String }
  type InvitationMetadata { orgUrl: String orgName: String }
  type InvitationCheck { email: String status: String metadata: InvitationMetadata }
  type JoinRequest { _id: ID }
  type JoinRequestPayload { requestData: JoinRequest }

  enum NewMemberRole { MEMBER }
  input NewOrganizationSettings { domainVisibility: DomainVisibilitySetting }
  input NewOrganizationMember { email: String! role: NewMemberRole! }
  input CreateOrganizationInput {
    name: String!
    settings: NewOrganizationSettings
    members: [NewOrganizationMember!]
  }

  type Query {
    orgsOfUser: [Membership!]
    getOrganizationByUrl(url: String!): OrganizationData
    getOrganizationById(orgId: ID!): OrganizationData
    team(teamId: ID!): Team
    verifyNewUserInvitationToken(token: String!): InvitationCheck
    getMainOrganizationCanJoin: JoinableOrganization
    getSuggestedOrgListOfUser: [SuggestedOrganization!]
    getUsersSameDomain: [FoundUser!]
    getGoogleContacts(accessToken: String!): [GoogleContact!]
  }

  type Mutation {
    createOrganization(organization: CreateOrganizationInput!, file: Upload): OrganizationPayload
    sendRequestJoinOrg(orgId: ID!): JoinRequestPayload
    joinOrganization(orgId: ID!): OrganizationPayload
    acceptInvitationOrganization(orgId: ID!): OrganizationPayload
    hideInformMyDocumentModal(orgId: ID!): BasicResponse
  }

  type RemovedFromOrganization { organization: Organization }
  type ChangedOrganizationRole { orgId: ID role: String }

  type Subscription {
    removeOrgMember(orgId: ID!): RemovedFromOrganization
    updateOrgMemberRole(orgId: ID!): ChangedOrganizationRole
  }
`;
