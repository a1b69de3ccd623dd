/**
 * GraphQL schema text for sharing a document: lists of invited people, access requests and
 * members, and the mutations that change them. Requesters and members come in pages with `cursor`
 * and `hasNextPage`, invited people as one list. Roles to grant are checked against `GrantedRole`,
 * but results and `currentRole` carry plain strings. A `Sharee` whose `email` is null discards the
 * whole answer, because the null passes through `[Sharee!]!` up to the nullable query field.
 * `FoundUser`, `BasicResponse` and `ShareSetting` are used but not declared in this text, so it
 * has to be combined with their definitions.
 */
export const sharingSchema = /* GraphQL */ `
  type Sharee {
    _id: ID!
    email: String!
    name: String
    avatarRemoteId: String
    role: String
    type: String
    teamName: String
  }
  type DocumentMember {
    userId: ID!
    name: String
    avatarRemoteId: String
    email: String!
    permission: String
    role: String
  }
  type ShareeList { sharees: [Sharee!]! }
  type RequesterList { requesters: [Sharee!]! total: Int hasNextPage: Boolean cursor: String }
  type MemberList {
    organizationName: String
    hasNextPage: Boolean
    cursor: String
    total: Int
    currentRole: String
    documentRole: String
    teamName: String
    members: [DocumentMember!]!
  }

  enum LinkType { ANYONE INVITED }
  enum GrantedRole { SHARER EDITOR VIEWER SPECTATOR }
  enum SearchTarget { DOCUMENT ORGANIZATION_CREATION }
  input DocumentRequestAccessInput { documentId: ID! cursor: String limit: Int }
  input GetMembersByDocumentIdInput { documentId: ID! cursor: String minQuantity: Int }
  input FindUserInput { excludeUserIds: [ID!] searchKey: String targetId: ID targetType: SearchTarget }

  input ShareDocumentInput { documentId: ID! emails: [String!]! message: String role: GrantedRole! }
  input UpdateDocumentPermissionInput { documentId: ID! role: GrantedRole! email: String! currentRole: String }
  input RemoveDocumentPermissionInput { documentId: ID! email: String! }
  input BulkUpdateDocumentPermissionInput { documentId: ID! role: GrantedRole! }
  input UpdateShareSettingInput { linkType: LinkType! permission: GrantedRole! documentId: ID! }
  input RequestAccessDocumentInput { documentId: ID! documentRole: GrantedRole! message: String }
  input UpdateRequestAccessInput { documentId: ID! requesterIds: [ID!]! }

  type Query {
    getShareInviteByEmailList(documentId: ID!): ShareeList
    getRequestAccessDocsList(input: DocumentRequestAccessInput!): RequesterList
    getMembersByDocumentId(input: GetMembersByDocumentIdInput!): MemberList
    findUser(input: FindUserInput): [FoundUser!]
  }

  type Mutation {
    shareDocument(input: ShareDocumentInput!): BasicResponse
    updateDocumentPermission(input: UpdateDocumentPermissionInput!): BasicResponse
    removeDocumentPermission(input: RemoveDocumentPermissionInput!): BasicResponse
    bulkUpdateDocumentInvitedList(input: BulkUpdateDocumentPermissionInput!): BasicResponse
    bulkUpdateDocumentMemberList(input: BulkUpdateDocumentPermissionInput!): BasicResponse
    updateShareSetting(input: UpdateShareSettingInput!): ShareSetting
    requestAccessDocument(input: RequestAccessDocumentInput!): BasicResponse
    acceptRequestAccessDocument(input: UpdateRequestAccessInput!): BasicResponse
    rejectRequestAccessDocument(input: UpdateRequestAccessInput!): BasicResponse
  }
`;
