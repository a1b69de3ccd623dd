import { fileStore } from '@/platform/fileStore';
import { apiEndpoint } from '@/services/endpoints';
import { api } from '@/services/restClient';
import { dispatch } from '@/services/storeAccess';
import { updateDocumentThumbnail } from '@/state/document/documentSlice';

/** Gives a stored document its small picture, here and on the service. */
export async function uploadThumbnail(documentId: string, uri: string, type = 'image/jpeg') {
  const form = new FormData();
  const file = { uri, name: `${documentId}.jpeg`, type };
  form.append('documentId', documentId);
  form.append('thumbnailFile', await fileStore.toFormPart(file));
  const { data: thumbnailUrl } = await api.post<string>(apiEndpoint.document.uploadThumbnail, form);
  if (thumbnailUrl) dispatch(updateDocumentThumbnail({ documentId, thumbnailUrl }));
}
