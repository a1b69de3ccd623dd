import { delay } from '@/services/requestHelpers';
import { assertCurrentUser } from '@/services/requests/currentUser';
import type { DocumentDetail } from '@/state/document/documentState';
import { PDFCore } from '@/xfdf/pdfCore';
import { emitAnnotation, withAuthor } from '../annotations/annotationEmit';
import type { BufferedChange, BufferedEdits } from '../outbox/bufferedEdits';
import { changeOutbox } from '../outbox/changeOutbox';
import { signedInUser } from '../session/signedInUser';
import { hasEmbeddedImage, StampImageService } from '../stamps/stampImageService';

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
    { document },
  );
}

/** By then, the outbox has also stored its changes on the device. */
const CONFIRMATION_TIMEOUT_MS = 2000;

/**
 * Sends the edits of an uploaded file through the outbox, as if they were made now. Waits only briefly for the server's
 * confirmation, because the outbox keeps unconfirmed edits and sends them again.
 */
export async function replayEdits(edits: BufferedEdits | undefined, document: DocumentDetail, ownerId: string) {
  for (const change of edits?.changes ?? []) {
    assertCurrentUser(ownerId);
    // If one image can't be uploaded, the other changes are still sent.
    await replay(change, document).catch(() => {});
  }
  assertCurrentUser(ownerId);
  const { _id: userId = '', email } = signedInUser();
  for (const field of edits?.fields ?? []) {
    void changeOutbox.deliver({ ...field, roomId: document._id, userId, email });
  }
  await Promise.race([changeOutbox.settled(document._id), delay(CONFIRMATION_TIMEOUT_MS)]);
}
