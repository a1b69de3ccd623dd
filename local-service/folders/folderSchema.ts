/**
 * Declares the folder part of the GraphQL API as text, which folderResolvers hands over together
 * with the functions that answer it. The text isn't complete by itself: DocumentPage,
 * DocumentFilterInput and DocumentQueryInput must come from another schema part, and the root
 * types Query, Mutation and Subscription are also declared by notificationSchema, so the parts
 * have to be merged. Field names must match the resolver names and the keys that folderView
 * returns. The Query and Mutation results are nullable, so a failed operation can return null
 * beside its error. Personal folders in an organization share their inputs with organization
 * folders.
 */
export const folderSchema = /* GraphQL */ `
  type FolderLocation { _id: ID name: String }
  type FolderBelongsTo { type: String location: FolderLocation }

  type Folder {
    _id: ID!
    ownerId: ID
    ownerName: String
    name: String
    path: String
    createdAt: String
    color: String
    listUserStar: [ID!]
    totalDocument: Int
    belongsTo: FolderBelongsTo
  }

  enum SortStrategy { ASC DESC }
  input FolderSortOptions { createdAt: SortStrategy name: SortStrategy }
  input GetFolderListInput {
    sortOptions: FolderSortOptions
    isStarredTab: Boolean
    searchKey: String
    parentId: ID
  }
  input GetOrganizationFoldersInput {
    orgId: ID!
    sortOptions: FolderSortOptions
    isStarredTab: Boolean
    searchKey: String
    parentId: ID
  }
  input GetOrganizationTeamFoldersInput {
    teamId: ID!
    sortOptions: FolderSortOptions
    searchKey: String
    parentId: ID
  }
  input GetDocumentsInFolderInput { folderId: ID! filter: DocumentFilterInput query: DocumentQueryInput }

  input CreateFolderInput { name: String! color: String! }
  input CreateOrganizationFolderInput { name: String! color: String! orgId: ID! isNotify: Boolean }
  input CreateOrganizationTeamFolderInput { name: String! color: String! teamId: ID! }
  input FolderProperties { name: String color: String }
  input EditFolderInput { folderId: ID! updateProperties: FolderProperties! }

  type Query {
    getPersonalFolders(input: GetFolderListInput!): [Folder!]
    getOrganizationFolders(input: GetOrganizationFoldersInput!): [Folder!]
    getPersonalFoldersInOrg(input: GetOrganizationFoldersInput!): [Folder!]
    getOrganizationTeamFolders(input: GetOrganizationTeamFoldersInput!): [Folder!]
    getFolderDetail(folderId: ID!): Folder
    getDocumentsInFolder(input: GetDocumentsInFolderInput!): DocumentPage
  }

  type Mutation {
    createFolder(input: CreateFolderInput!): Folder
    createOrganizationFolder(input: CreateOrganizationFolderInput!): Folder
    createPersonalFolderInOrg(input: CreateOrganizationFolderInput!): Folder
    createOrganizationTeamFolder(input: CreateOrganizationTeamFolderInput!): Folder
    editFolderInfo(input: EditFolderInput!): Folder
    deleteFolder(folderId: ID!, isNotify: Boolean): Boolean
    starFolder(folderId: ID!): Folder
  }

  input CreateFolderSubscriptionInput { clientId: ID! }
  input UpdateFolderSubscriptionInput { userId: ID! }
  type CreatedFolder { folder: Folder clientId: ID }
  type ChangedFolder { folder: Folder userId: ID subscriptionEvent: String }

  type Subscription {
    createFolderSubscription(input: CreateFolderSubscriptionInput!): CreatedFolder
    updateFolderSubscription(input: UpdateFolderSubscriptionInput!): ChangedFolder
  }
`;
