import { dropFile } from '@/platform/dropFile';
import { ThumbnailGenerator } from '@/services/nativeModules';
import { dispatch } from '@/services/storeAccess';
import { takeStoredFile } from '@/state/document/documentSlice';
import { syncFileToS3V2, uploadDocumentWithThumbnailToS3 } from '@/upload/storageUpload';
import { waitingSteps } from '@/xfdf/pageSteps';
import { openedDocument, type ViewerSession } from './ViewerSession';

/** The document as it was when the file was written: by the time it is stored, another may be open. */
export function documentToStore({ password }: ViewerSession) {
  const { _id: documentId = '', manipulationStep, remoteId = '', thumbnail } = openedDocument();
  const stepCount = waitingSteps(manipulationStep).length;
  return { documentId, remoteId, thumbnail: thumbnail ?? '', password: password.get() ?? '', stepCount };
}

/** Makes an edited file the document's content. The file itself is used up. */
export async function saveDocFileToS3(path: string, document: ReturnType<typeof documentToStore>) {
  const { documentId, password, remoteId, stepCount, thumbnail } = document;
  const files = [path];
  try {
    const { uri } = await ThumbnailGenerator.generate(path, password, 'application/pdf');
    files.push(uri);
    const { encodedUploadData } = await uploadDocumentWithThumbnailToS3({
      thumbnailPath: uri,
      thumbnailRemoteId: thumbnail,
      documentPath: path,
      documentMimeType: 'application/pdf',
      remoteId,
    });
    if (!encodedUploadData) throw new Error('Upload document with thumbnail to s3 return empty encoded upload data');
    await syncFileToS3V2({ documentId, encodedUploadData });
    dispatch(takeStoredFile({ documentId, stepCount }));
  } finally {
    await Promise.all(files.map(dropFile));
  }
}
