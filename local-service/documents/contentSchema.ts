export const contentSchema = /* GraphQL */ `
  type AnnotationItem { xfdf: String annotationId: String }
  type PresignedImage { remoteId: String putSignedUrl: String getSignedUrl: String encodeSignatureData: String }
  type UploadFields { key: String }
  type UploadTarget { url: String fields: UploadFields }
  type DocumentUploadTargets { document: UploadTarget thumbnail: UploadTarget encodedUploadData: String }
  type MentionCandidate { _id: ID email: String name: String avatarRemoteId: String }
  type MentionList { mentionList: [MentionCandidate!]! }
  type StorageOrganization { name: String url: String }
  type StorageHit { organization: StorageOrganization folder: FolderReference remoteId: ID }

  input PresignedUrlForImageInput { documentId: ID! mimeType: String! }
  input GetPresignedUrlForUploadDocInput {
    documentMimeType: String
    thumbnailMimeType: String
    documentKey: String
    thumbnailKey: String
  }
  input MentionListInput { documentId: ID! searchKey: String excludeUserIds: [ID!] }
  input BookmarkInput { page: Int! message: String! }
  input UpdateBookmarksInput { documentId: ID! bookmarks: [BookmarkInput!]! }
  input ConfirmUpdatingAnnotInput { authorEmails: [String!]! action: String documentId: ID! remoteId: String }
  input ThirdPartyDocumentInput {
    name: String!
    remoteId: ID!
    remoteEmail: String
    isPersonal: Boolean
    mimeType: String
    service: String!
    size: Float
  }
  input CreateDocumentsInput { clientId: ID documents: [ThirdPartyDocumentInput!]! folderId: ID }
  input UploadThirdPartyDocumentsInput { orgId: ID! documents: [ThirdPartyDocumentInput!]! folderId: ID }
  input CreatePDFFormInput { _id: ID! formStaticPath: String source: String }
  input UploadPersonalDocumentInput { orgId: ID folderId: ID documentId: ID }
  type CreatedDocuments { message: String statusCode: Int documents: [DocumentId!] }
  type CreatedForm { documentId: ID }

  type Query {
    getAnnotations(documentId: ID!): [AnnotationItem!]
    getPresignedUrlForDocumentImage(input: PresignedUrlForImageInput!): PresignedImage
    getCreatedSignaturePresignedUrl(fileType: String!): PresignedImage
    getPresignedUrlForUploadDoc(input: GetPresignedUrlForUploadDocInput!): DocumentUploadTargets
    getMentionList(input: MentionListInput!): MentionList
    checkThirdPartyStorage(remoteIds: [ID!]!): [StorageHit!]
  }

  type Mutation {
    updateBookmarks(input: UpdateBookmarksInput!): BasicResponse
    confirmUpdatingAnnotOfAnother(input: ConfirmUpdatingAnnotInput): BasicResponse
    createDocuments(input: CreateDocumentsInput!): CreatedDocuments
    uploadThirdPartyDocuments(input: UploadThirdPartyDocumentsInput!): [Document!]
    createPDFForm(input: CreatePDFFormInput!): CreatedForm
    uploadDocumentToOrganization(orgId: ID!, files: [Upload]!, isNotify: Boolean, folderId: ID): Document
    uploadDocumentToPersonal(input: UploadPersonalDocumentInput!, files: [Upload]!): Document
    uploadDocumentToOrgTeam(teamId: ID!, files: [Upload]!, folderId: ID): Document
  }

  input UpdateDocumentBookmarkInput { clientId: ID! documentId: ID! }
  type Bookmark { message: String email: String }
  type PageBookmark { page: Int! bookmark: [Bookmark!]! }
  type BookmarkChange { bookmarks: [PageBookmark!]! }
  type Subscription {
    updateBookmark(input: UpdateDocumentBookmarkInput!): BookmarkChange
  }
`;
