/*
 * Gives stored stamps current image URLs during an import and moves embedded images to the storage
 * afterwards. Before the import, stamps without a remote id are noted in the session if the
 * document's service is `LOCAL`. When the viewer reports the import, `convertStampsAfterImport`
 * takes them from there and exports each remaining one as a modification.
 */
import { Crashlog } from '@/services/crashlog';
import { DocService } from '@/state/document/documentEnums';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { onExportXfdfCommand } from '../annotations/annotationExport';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';
import { QueueTaskTag } from './queueService';
import { hasEmbeddedImage, StampImageService } from './stampImageService';

/** The iOS road's preparation of every import. Never fails: the commands then go in as they came. */
export async function transformXfdfCommandsBeforeImport(session: ViewerSession, commands: XfdfCommand[]) {
  try {
    if (openedDocument().service === DocService.LOCAL) {
      session.stampsAwaitingConversion = Object.values(
        PDFCore.findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommands(commands),
      );
    }
    return StampImageService.transformXfdfCommandsBeforeImport(commands);
  } catch (error) {
    Crashlog.reportError(error);
    return commands;
  }
}

/** Stored stamps that still carry their picture get it into the storage, one after the other. */
export async function convertStampsAfterImport(session: ViewerSession) {
  // Empties the shared list at once, so that another import event during the waits below doesn't
  // get the same stamps.
  const elements = session.stampsAwaitingConversion.splice(0);
  for (const element of elements) {
    const command = PDFCore.buildExportXfdfCommandProps(element, AnnotationEvent.MODIFY);
    const info = command && PDFCore.getAnnotationInfoFromXfdf(command.xfdfCommand);
    if (!command || !info) continue;
    const exported = { xfdfCommand: command.xfdfCommand, action: AnnotationEvent.MODIFY };
    if (!hasEmbeddedImage(exported)) continue;
    const { annotId, pageNumber } = info;
    if (session.convertedStamps.has(annotId)) continue;
    // Marked before the first wait, so that an overlapping run skips this stamp. The mark stays if
    // the export fails.
    session.convertedStamps.add(annotId);
    // A remote id in the viewer means that the image needs no upload. The viewer counts pages from
    // 1.
    if (await session.viewer.current?.getCustomDataForAnnotation(annotId, pageNumber + 1, 'remoteId')) continue;
    // Waiting for `onDone` keeps the exports one after the other. An error arrives as a value, so
    // the loop goes on with the next stamp.
    const error = await new Promise<unknown>((onDone) =>
      onExportXfdfCommand(session, exported, onDone, QueueTaskTag.VIEWER),
    );
    if (error) Crashlog.reportError(error);
  }
}

export const storedStamps: CreateViewerFeature = (session) => ({
  eventHandlers: {
    transformXfdfCommandsBeforeImport: (commands) => transformXfdfCommandsBeforeImport(session, commands),
    onDidImportAnnotations: () => void convertStampsAfterImport(session),
  },
});
