/**
 * Declares the GraphQL types for reading documents, which `documentResolvers` passes on together
 * with its queries. The three list queries share filter, search and paging but differ in scope:
 * `orgId` and `teamId` are required where they exist, and the team list has no tab. The enum
 * values reach the resolvers as strings, so they must match the unions in `documentLists`. Times
 * are sent as strings, and `bookmarks` and `manipulationStep` contain JSON text that the client
 * has to parse. Sizes are Float because a GraphQL Int ends at 2,147,483,647 bytes.
 */
export const documentSchema = /* GraphQL */ `
  type ShareSetting { permission: String linkType: String }
  type FolderReference { _id: ID name: String canOpen: Boolean color: String }
  type Location { _id: ID name: String ownedOrgId: ID url: String }
  type BelongsTo { type: String workspaceId: ID location: Location }

  type Document {
    _id: ID!
    name: String!
    enableGoogleSync: Boolean
    isShared: Boolean
    bookmarks: String
    remoteId: String
    signedUrl: String
    remoteEmail: String
    size: Float
    service: String
    mimeType: String
    ownerId: ID
    ownerName: String
    lastModify: String
    lastAccess: String
    createdAt: String
    roleOfDocument: String
    isPersonal: Boolean
    shareSetting: ShareSetting
    manipulationStep: String
    thumbnail: String
    listUserStar: [ID!]
    documentType: String
    clientId: ID
    folderData: FolderReference
    folderId: ID
    belongsTo: BelongsTo
    imageSignedUrls: JSON
  }

  type DocumentPage { cursor: String hasNextPage: Boolean documents: [Document!]! total: Int }
  type DocumentId { _id: ID }

  enum DocumentTab { MY_DOCUMENT SHARED_WITH_ME ORGANIZATION STARRED FOLDER TEAM }
  enum LastModifiedFilterCondition { MODIFIED_BY_ME MODIFIED_BY_ANYONE }
  enum OwnedFilterCondition { BY_ANYONE BY_ME NOT_BY_ME }
  input DocumentFilterInput {
    lastModifiedFilterCondition: LastModifiedFilterCondition
    ownedFilterCondition: OwnedFilterCondition
  }
  input DocumentQueryInput { minimumQuantity: Int searchKey: String cursor: String }
  input GetPersonalWorkspaceDocumentsInput { filter: DocumentFilterInput query: DocumentQueryInput tab: DocumentTab }
  input GetOrganizationDocumentsInput {
    filter: DocumentFilterInput
    query: DocumentQueryInput
    tab: DocumentTab
    orgId: ID!
  }
  input GetOrganizationTeamDocumentsInput { filter: DocumentFilterInput query: DocumentQueryInput teamId: ID! }

  type PDFInfo {
    organizationName: String
    teamName: String
    fileName: String
    fileType: String
    fileSize: Float
    creator: String
    creationDate: String
    modificationDate: String
    storage: String
  }

  type Query {
    getDocuments(input: GetPersonalWorkspaceDocumentsInput!): DocumentPage
    getOrganizationDocuments(input: GetOrganizationDocumentsInput!): DocumentPage
    getOrganizationTeamDocuments(input: GetOrganizationTeamDocumentsInput!): DocumentPage
    document(documentId: ID!): Document
    getPDFInfo(documentId: ID!): PDFInfo
  }
`;
