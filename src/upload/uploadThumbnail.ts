import { fileStore } from '@/platform/files/fileStore';
import { apiEndpoint } from '@/services/rest/endpoints';
import { api } from '@/services/rest/restClient';
import { dispatch } from '@/services/storeAccess';
import { updateDocumentThumbnail } from '@/state/document/documentSlice';
import { updateFolderDoc } from '@/state/folder/folderSlice';
import type { DocumentData } from '@/state/records';

const uploaded = new Map<string, string>();

/** For live events that add a document. They can arrive after its thumbnail, and don't contain it yet. */
export const withUploadedThumbnail = (document: DocumentData): DocumentData => ({
  ...document,
  thumbnail: document.thumbnail || uploaded.get(document._id),
});

/** Sets a document's thumbnail, locally and on the server. */
export async function uploadThumbnail(documentId: string, uri: string, type = 'image/jpeg') {
  const form = new FormData();
  const file = { uri, name: `${documentId}.jpeg`, type };
  form.append('documentId', documentId);
  form.append('thumbnailFile', await fileStore.toFormPart(file));
  const { data: thumbnailUrl } = await api.post<string>(apiEndpoint.document.uploadThumbnail, form);
  if (!thumbnailUrl) return;
  uploaded.set(documentId, thumbnailUrl);
  dispatch(updateDocumentThumbnail({ documentId, thumbnailUrl }));
  dispatch(updateFolderDoc({ type: 'update', document: { _id: documentId, thumbnail: thumbnailUrl } }));
}
