import { assertCurrentUser } from '@/services/requests/currentUser';
import type { DocumentDetail } from '@/state/document/documentState';
import { PDFCore } from '@/xfdf/pdfCore';
import { emitAnnotation, withAuthor } from '../annotations/annotationEmit';
import { changeOutbox } from '../collaboration/changeOutbox';
import { hasEmbeddedImage, StampImageService } from '../stamps/stampImageService';
import { signedInUser } from '../ViewerSession';
import type { BufferedChange, BufferedEdits } from './pendingUploads';

async function replay(change: BufferedChange, document: DocumentDetail) {
  const { annotationIds, ...emitted } = change;
  const { action = '', xfdfCommand: drawn = '' } = change;
  const xfdfCommand = PDFCore.isDeleteXfdfCommand(drawn) ? drawn : withAuthor(drawn);
  const picture = hasEmbeddedImage({ xfdfCommand, action })
    ? await StampImageService.convertXFDFStampImageFromBase64ToUrl({
        documentId: document._id ?? '',
        xfdfCommand,
        action,
      })
    : undefined;
  void emitAnnotation(
    {
      ...emitted,
      xfdfCommand: picture?.newXfdfCommand ?? xfdfCommand,
      imageRemoteId: picture?.imageRemoteId ?? change.imageRemoteId,
      isSkipCheckRatingPrompt: true,
    },
    document,
  );
}

/** Tells the service, as if they were made now, the edits of a file that has become one of its documents. */
export async function replayEdits(edits: BufferedEdits | undefined, document: DocumentDetail, ownerId: string) {
  for (const change of edits?.changes ?? []) {
    assertCurrentUser(ownerId);
    // A picture that was given up leaves the others alone.
    await replay(change, document).catch(() => {});
  }
  assertCurrentUser(ownerId);
  const { _id: userId = '', email } = signedInUser();
  for (const field of edits?.fields ?? []) {
    void changeOutbox.deliver({ ...field, roomId: document._id, userId, email });
  }
  await changeOutbox.settled(document._id);
}
