import type { DocumentDetail } from '@/state/document/documentState';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { emitAnnotation } from '../annotationEmit';
import { deliverChange, whenDelivered } from '../changeDelivery';
import { StampImageService } from '../stamps/stampImageService';
import { signedInUser } from '../ViewerSession';
import type { BufferedChange, BufferedEdits } from './deviceEdits';

/** What a visitor drew belongs to the person who has signed in since. */
function withAuthor(xfdf: string) {
  const { email } = signedInUser();
  const author = PDFCore.getAuthorEmailFromXfdf(xfdf);
  const isNobodys = !PDFCore.isDeleteXfdfCommand(xfdf) && (!author || author === 'Guest');
  return email && isNobodys ? PDFCore.setAttributeForCommentNode(xfdf, 'title', email) : xfdf;
}

function hasPictureInside({ action = '' }: BufferedChange, xfdf: string) {
  if (action !== AnnotationEvent.ADD && action !== AnnotationEvent.MODIFY) return false;
  const element = PDFCore.getAnnotationNodeFromXfdfCommand(xfdf, action);
  if (!element || element.tagName !== AnnotationNodeName.Stamp) return false;
  return !/^https?:\/\//.test(PDFCore.getStampInfoFromAnnotationNode(element)?.imageData ?? '');
}

async function replay(change: BufferedChange, document: DocumentDetail) {
  const { annotationIds, ...emitted } = change;
  const xfdfCommand = withAuthor(change.xfdfCommand ?? '');
  const isStamp = hasPictureInside(change, xfdfCommand);
  const picture = isStamp
    ? await StampImageService.convertXFDFStampImageFromBase64ToUrl({
        documentId: document._id ?? '',
        xfdfCommand,
        action: change.action ?? '',
      })
    : undefined;
  emitAnnotation(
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
export async function replayEdits({ changes, fields }: BufferedEdits, document: DocumentDetail) {
  for (const change of changes) {
    // A picture that was given up leaves the others alone.
    await replay(change, document).catch(() => {});
  }
  const { _id: userId = '', email } = signedInUser();
  for (const field of fields) deliverChange({ ...field, roomId: document._id, userId, email });
  await whenDelivered();
}
