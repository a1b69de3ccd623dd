/*
 * Brings annotations into the viewer: those stored with the document, those arriving later, and
 * single commands from other features. Each stored or incoming item is first turned into a command
 * and dropped if it doesn't belong to its own ID. The route then depends on the platform: a viewer
 * with an undo store receives undo values as well as commands, while others get commands in
 * batches with editing switched off. Failures while importing items are logged and not passed on,
 * so opening a document continues without them.
 */
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { delay } from '@/services/requestHelpers';
import { whileLoading } from '@/services/requests/loading';
import { setLoadingApp } from '@/state/app/appSlice';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import { commandFor } from '@/xfdf/commandFor';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { getXfdfForResolvedComment } from './viewerRules';

/**
 * Commands per call to the viewer, so that a large document isn't handed over in one piece.
 */
const BATCH_SIZE = 400;
/**
 * Items prepared between two screen updates.
 */
const ITEMS_PER_FRAME = 300;

/** Entry of the viewer's undo store. */
const undoRedoValue = (annotationId: string, xfdf: XfdfCommand, action: string, isReplyXfdf?: boolean) =>
  JSON.stringify({ annotationId, xfdf, action, isReplyXfdf });

/** Imports a command as a single undo step. */
export const importAnnotationCommand = (viewer: OpenViewer, command: XfdfCommand) =>
  viewerPlatform.importCommand(viewer.current, command);

interface UndoableChange {
  xfdf: XfdfCommand;
  action: string;
  /** Only needed for deleted replies. */
  replyId?: string;
}

/** Records changes that the user can undo in one step. */
export async function saveUndoRedoValue(viewer: OpenViewer, ...changes: UndoableChange[]) {
  const values = changes.map(({ xfdf, action, replyId = '' }) => {
    const isReply = PDFCore.isReplyXfdf(xfdf);
    const name = PDFCore.getAttributeFromXfdf(xfdf, 'name');
    // A deleted reply is identified by the ID from the caller, with the name in the command as a
    // fallback. Other changes use the name.
    const id = isReply && action === AnnotationEvent.DELETE ? replyId || name : name;
    return undoRedoValue(id, xfdf, action, isReply);
  });
  await viewer.current?.saveUndoRedoValue(values, false);
}

/** Returns the command for the viewer, or undefined if it doesn't name its annotation: it would change another one. */
function commandToImport(item: AnnotationItem): XfdfCommand | undefined {
  // `commandFor` may return nothing, which is passed on. Otherwise a resolved comment comes back
  // hidden rather than being left out.
  const xfdf = commandFor(item);
  return xfdf && getXfdfForResolvedComment({ xfdf });
}

/**
 * The lists are not parallel: an item can be in `merged` and be missing from one of the others.
 * Never pair them by index.
 */
interface PreparedItems {
  merged: AnnotationItem[];
  commands: XfdfCommand[];
  undoValues: string[];
}

async function prepareItems(items: AnnotationItem[]): Promise<PreparedItems> {
  const prepared: PreparedItems = { merged: [], commands: [], undoValues: [] };
  // With 300 items per frame, the pauses come before the items at index 299, 599 and so on.
  // Platforms with an undo store don't pause.
  for (const [index, item] of items.entries()) {
    // Let the screen update, so that thousands of annotations don't freeze it.
    if (!viewerPlatform.hasUndoStore && index % ITEMS_PER_FRAME === ITEMS_PER_FRAME - 1)
      await new Promise(requestAnimationFrame);
    const visible = commandToImport(item);
    // A skipped item is in none of the lists, so the comment panels don't show it either.
    if (!visible) continue;
    const isRemoval = PDFCore.isDeleteXfdfCommand(visible);
    const isReply = PDFCore.isReplyXfdf(visible);
    // Whether it is a deletion or a reply is decided on the command before this formatting, but
    // the lists receive the formatted one.
    const xfdf = PDFCore.formatDataAfterAddToViewer(visible);
    const { annotationId } = item;
    prepared.merged.push({ annotationId, xfdf });
    // The viewer receives replies through its undo store, but their deletion only as a command.
    if (!viewerPlatform.hasUndoStore || !isReply || isRemoval) prepared.commands.push(xfdf);
    // With an undo store, a new reply becomes only an undo value, a deletion only a command, and
    // other annotations become both. The action is `modify` even for additions.
    if (viewerPlatform.hasUndoStore && !isRemoval) {
      prepared.undoValues.push(undoRedoValue(annotationId, xfdf, AnnotationEvent.MODIFY));
    }
  }
  return prepared;
}

async function importAnnotationCommandsInBatches(viewer: OpenViewer, commands: XfdfCommand[], areStored: boolean) {
  const areSeveral = commands.length > 1;
  const importBatches = async () => {
    for (let start = 0; start < commands.length; start += BATCH_SIZE) {
      // Can be true for more than the final batch. With 801 commands, 401 remain after the first
      // batch, 1 after the second and none after the third, so the second and third have the flag.
      const isNearlyLast = commands.length - start - BATCH_SIZE <= 1;
      const batch = commands.slice(start, start + BATCH_SIZE);
      await viewer.current?.importAnnotationCommand(batch, true, isNearlyLast, areStored);
    }
  };
  // Switched off before the first command, so that the user can't edit while batches are still
  // arriving.
  await viewer.current?.setIsEditable(false);
  try {
    // An empty list also takes this way and still leads to one call, which the loop would not
    // make.
    if (!areSeveral) await viewer.current?.importAnnotationCommand(commands, true, true);
    else if (areStored) await whileLoading(setLoadingApp, importBatches);
    else await importBatches();
  } finally {
    // In `finally`, so that editing comes back after a failure too. It isn't awaited, and the
    // viewer is looked up only after the delay, as it may have been closed by then.
    void delay(areSeveral ? 500 : 200).then(() => viewer.current?.setIsEditable(true));
  }
}

/** Shows stored or incoming changes in the viewer. `isMerged` also adds them to the comment panels. */
export async function importAnnotationItems(
  { merges, viewer }: SharedAnnotations,
  items: AnnotationItem[],
  isMerged = true,
) {
  if (items.length === 0) return;
  try {
    const { merged, commands, undoValues } = await prepareItems(items);
    // The comment panels are updated before the viewer has imported anything, and keep the items
    // even if that import fails.
    if (isMerged) merges.schedule(merged);
    if (!viewerPlatform.hasUndoStore) {
      // Items that aren't merged here are the stored ones, hence the negation for `areStored`.
      await importAnnotationCommandsInBatches(viewer, commands, !isMerged);
      return;
    }
    // Read once after the preparation, so that the calls below go to the same viewer.
    const { current } = viewer;
    // Started before the commands but not awaited. Values are left out altogether if the items
    // were only deletions.
    if (undoValues.length > 0) void current?.saveUndoRedoValue(undoValues, true);
    if (!isMerged) await current?.getImageSignedUrls({ ...viewer.document.imageSignedUrls });
    // Also called with an empty list, for instance if the only item is a new reply.
    await current?.importAnnotationCommand(commands);
  } catch (error) {
    Crashlog.reportError(error);
  }
}

/** Imports all stored annotations, and initializes the undo store with them. */
async function importAnnotationsWithUndoState(viewer: OpenViewer, records: AnnotationItem[]) {
  try {
    // `flatMap` drops the records without a usable command, because an empty array adds nothing.
    const values = records.flatMap((record) => {
      const xfdf = commandToImport(record);
      return xfdf ? undoRedoValue(record.annotationId, xfdf, AnnotationEvent.MODIFY) : [];
    });
    const { imageSignedUrls } = viewer.document;
    // Stamps may refer to images by URL, so the signed URLs must be known before the annotations
    // are imported.
    if (values.length > 0 && imageSignedUrls) await viewer.current?.getImageSignedUrls({ ...imageSignedUrls });
    // Called even without values, since it also initializes the undo store.
    await viewer.current?.importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties(values);
  } catch (error) {
    Crashlog.reportError(error);
  }
}

const importStored = (annotations: SharedAnnotations, records: AnnotationItem[]) =>
  viewerPlatform.hasUndoStore
    ? importAnnotationsWithUndoState(annotations.viewer, records)
    : importAnnotationItems(annotations, records, false);

/** Imports the annotations stored with the document. The comment panels already have them. */
export async function importFirstAnnotations(
  annotations: SharedAnnotations,
  eventName: string = CRASH_LOG_EVENT.IMPORT_ANNOTATION_FIRST_TIME,
) {
  const records = annotations.viewer.document.newAnnotations ?? [];
  // Counts the records as stored, including those that are dropped later.
  Crashlog.trackEvents({ eventName, eventInfo: JSON.stringify({ annotations: records.length }) });
  // With an undo store, a document without annotations still goes through the import. Otherwise
  // its undo store would stay uninitialized.
  if (records.length > 0 || viewerPlatform.hasUndoStore) await importStored(annotations, records);
}

export const annotationImport: CreateViewerFeature = ({ viewer }) => ({
  contextValues: {
    importAnnotationCommand: (command) => importAnnotationCommand(viewer, command),
    // The context takes a single change as separate arguments, while the function itself accepts
    // several changes for one step.
    saveUndoRedoValue: (xfdf, action, replyId) => saveUndoRedoValue(viewer, { xfdf, action, replyId }),
  },
});
