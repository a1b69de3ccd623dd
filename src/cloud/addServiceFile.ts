/*
 * Registers a cloud file with the server through one of two GraphQL mutations. Personal users go
 * through createDocuments with their user id as the client, and others through
 * uploadThirdPartyDocuments with their organization's id. Both branches end in a list of created
 * documents, from which the single result is taken.
 */
import { gql } from '@apollo/client';
import { DocumentData as documentFragment } from '@/services/graphql/fragments';
import { mutate, requireData } from '@/services/requests/calls';
import type { DocumentData } from '@/state/records';
import type { UploadDestination } from '@/upload/uploadDestination';

/** A document whose file stays in the cloud drive. */
export interface ThirdPartyDocument {
  name: string;
  remoteId: string;
  remoteEmail: string;
  isPersonal: boolean;
  mimeType: string;
  service: 'google' | 'dropbox';
  size?: number;
}

const CREATE_DOCUMENT = gql`
  mutation createDocuments($input: CreateDocumentsInput!) {
    createDocuments(input: $input) {
      message
      statusCode
      documents { _id }
    }
  }
`;

const UPLOAD_THIRD_PARTY_DOCUMENTS = gql`
  mutation uploadThirdPartyDocuments($input: UploadThirdPartyDocumentsInput!) {
    uploadThirdPartyDocuments(input: $input) { ...DocumentData }
  }
  ${documentFragment}
`;

/**
 * Only _id is sure to be there: createDocuments asks for nothing else, while the other mutation
 * returns the full fragment.
 */
type Registered = Pick<DocumentData, '_id'> & Partial<DocumentData>;

/**
 * Creates a document for a file in a cloud drive without uploading its content. If there already is one for this file,
 * it is moved here.
 */
export async function addServiceFile(document: ThirdPartyDocument, { userInfo, orgId, folderId }: UploadDestination) {
  // Both mutations take a list, so the one document is wrapped here and read back as created[0].
  const documents = [document];
  const created = userInfo.isPersonal
    ? (
        await requireData(
          mutate<{ createDocuments?: { documents?: Registered[] } }>(CREATE_DOCUMENT, {
            input: { clientId: userInfo.userId, documents, folderId },
          }),
        )
      ).createDocuments?.documents
    : (
        await requireData(
          mutate<{ uploadThirdPartyDocuments?: Registered[] }>(UPLOAD_THIRD_PARTY_DOCUMENTS, {
            input: { orgId, documents, folderId },
          }),
        )
      ).uploadThirdPartyDocuments;
  // A reply can arrive without a document in it. Throwing here makes the caller treat that as a
  // failed import instead of going on without an id.
  if (!created?.[0]?._id) throw new Error('The file was not registered');
  return created[0];
}
