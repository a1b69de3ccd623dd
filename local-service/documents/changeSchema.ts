export const changeSchema = /* GraphQL */ `
  input RenameDocumentInput { documentId: ID! newDocumentName: String! }
  input StarDocumentInput { _id: ID documentId: ID! clientId: ID }
  input DeleteDocumentInput { documentId: ID! clientId: ID isNotify: Boolean }
  input DeleteMultipleDocumentInput { documentIds: [ID!]! clientId: ID isNotify: Boolean }
  input DeleteSharedDocumentsInput { documentIds: [ID!]! }

  enum DestinationType { PERSONAL ORGANIZATION ORGANIZATION_TEAM }
  input NewDocumentDataInput {
    destinationId: ID!
    destinationType: DestinationType!
    documentName: String!
    notifyUpload: Boolean
  }
  input DuplicateDocumentInput { documentId: ID! newDocumentData: NewDocumentDataInput! }
  input DuplicateDocumentToFolderInput {
    documentId: ID!
    folderId: ID!
    documentName: String!
    notifyUpload: Boolean
  }
  input MoveDocumentsInput {
    documentIds: [ID!]!
    destinationId: ID!
    destinationType: DestinationType!
    isNotify: Boolean
  }
  input MoveDocumentsToFolderInput { documentIds: [ID!]! folderId: ID! isNotify: Boolean }

  type Mutation {
    renameDocument(input: RenameDocumentInput!): BasicResponse
    starDocument(input: StarDocumentInput!): BasicResponse
    deleteDocument(input: DeleteDocumentInput!): BasicResponse
    deleteMultipleDocument(input: DeleteMultipleDocumentInput!): BasicResponse
    deleteSharedDocuments(input: DeleteSharedDocumentsInput): BasicResponse
    duplicateDocument(input: DuplicateDocumentInput!, file: Upload): DocumentId
    duplicateDocumentToFolder(input: DuplicateDocumentToFolderInput!, file: Upload): DocumentId
    moveDocuments(input: MoveDocumentsInput!, file: Upload): BasicResponse
    moveDocumentsToFolder(input: MoveDocumentsToFolderInput!, file: Upload): BasicResponse
  }

  input UpdateDocumentListInput { clientId: ID! }
  input UpdateDocumentInfoInput { clientId: ID! }
  type DocumentListChange {
    type: String
    statusCode: Int
    teamId: ID
    organizationId: ID
    document: Document
  }
  type RemovedDocument { documentId: ID documentFolder: ID }
  type DocumentRemoval { type: String statusCode: Int documentList: [RemovedDocument!] }

  type Subscription {
    updateDocumentList(input: UpdateDocumentListInput!): DocumentListChange
    updateDocumentInfo(input: UpdateDocumentInfoInput!): DocumentListChange
    deleteOriginalDocument(clientId: ID!): DocumentRemoval
  }
`;
