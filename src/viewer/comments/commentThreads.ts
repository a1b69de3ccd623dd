/*
 * Handles comment threads in an open document: resolving them, opening them in a panel, and
 * passing annotation requests on to the viewer. Resolving updates the store first, then sends the
 * changes, then imports them into the viewer, and only after that waits for the server's answers.
 * Opening a thread loads the file's annotations, finds the root in the store and publishes a
 * request through requestedThread. The viewer may be absent at any time, so calls to it go through
 * viewer.current with optional chaining.
 */
import { ModalCommentContent } from '@/comments/panel/panelModes';
import { handleError } from '@/services/errors/handleError';
import { getState } from '@/services/storeAccess';
import { Config } from '@/viewer-bridge/document-view/Config';
import { NO_FRAME } from '@/viewer-bridge/document-view/documentViewOperations';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { emitAnnotation } from '../annotations/annotationEmit';
import { importAnnotationCommand, saveUndoRedoValue } from '../annotations/annotationImport';
import { getDefaultXfdfInFileIfNecessary } from '../annotations/fileAnnotations';
import { restoreStoredAnnotations } from '../collaboration/syncAfterReconnect';
import type { CommentDialogs } from '../session/CommentDialogs';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { CreateViewerFeature } from '../session/viewerFeature';

/**
 * Resolves or reopens a thread, and adds a reply that says so. Resolves to false if the comment no longer exists or the
 * server rejects the change.
 */
async function toggleResolveComment(annotations: SharedAnnotations, seen: AnnotationItem, isResolved: boolean) {
  // Another user may have edited or deleted the comment since it was displayed.
  const root = getState().viewer.commentsObject[seen.annotationId];
  // From here on the current root is used; the displayed copy only fills in if the root has no
  // XFDF.
  if (!root) return false;
  const { viewer } = annotations;
  const { ADD, DELETE, MODIFY } = AnnotationEvent;
  const text = isResolved ? 'Resolved the comment' : 'Reopened the comment';
  const rootCommand = PDFCore.toggleResolveCommentWithAction(
    root.xfdf || seen.xfdf,
    isResolved ? 'Completed' : 'None',
    MODIFY,
  );
  // The reply is built from the already changed root command. If either can't be built, the
  // function returns before anything is stored or sent.
  const reply = rootCommand && PDFCore.createReplyXfdf(rootCommand, text, root.annotationId, ADD);
  if (!reply) return false;
  // This attribute tells the automatic reply from one written by hand. When a change is rejected,
  // saveRejectedComment skips replies marked this way instead of keeping their text as a draft.
  const replyCommand = PDFCore.setAttributeForCommentNode(reply, 'statemodel', 'Marked');
  const replyId = PDFCore.getAnnotationIdFromXfdf(replyCommand, ADD, AnnotationNodeName.Comment);
  if (!replyId) return false;

  // Update the panels at once. If the user reopens the thread with a reply, that reply is added next.
  viewer.mergeComments([
    { annotationId: root.annotationId, xfdf: rootCommand },
    { annotationId: replyId, xfdf: replyCommand },
  ]);
  const annotationType = DocumentAnnotationTypeEnum.COMMENT;
  // Neither change is awaited here, so a slow server doesn't delay the import below. The promises
  // are kept and read after it.
  const isRootAccepted = emitAnnotation({ action: MODIFY, xfdfCommand: rootCommand, annotationType }, viewer);
  const isReplyAccepted = emitAnnotation({ action: ADD, xfdfCommand: replyCommand, annotationType }, viewer);

  try {
    if (viewerPlatform.hasUndoStore) {
      const changes = [
        { xfdf: rootCommand, action: MODIFY },
        { xfdf: replyCommand, action: ADD },
      ];
      // Both changes are passed in one call, in the order in which they are imported.
      await saveUndoRedoValue(viewer, ...changes);
    }
    // The group spans both imports, so that the root's change and the reply form one undo step.
    await viewer.current?.beginGroupingUndo();
    await importAnnotationCommand(viewer, rootCommand);
    await importAnnotationCommand(viewer, replyCommand);
  } catch (error) {
    // Other users still receive the change.
    handleError({ error, customMessage: 'Failed to import annotation command!' });
  }
  // This comes after the catch, so an import that throws doesn't leave the group open.
  await viewer.current?.endGroupingUndo();
  // For example, answers of 403 for the root and 200 for the reply lead here. If the reply was
  // rejected too, the server has nothing to delete.
  if ((await isReplyAccepted) && !(await isRootAccepted)) {
    // The thread's state hasn't changed, so the reply would be wrong. Delete it.
    const removal = PDFCore.generateDeleteXfdfCommand(replyCommand, replyId);
    // The result doesn't depend on this answer, so it isn't awaited.
    void emitAnnotation({ action: DELETE, xfdfCommand: removal, annotationType }, viewer);
    // The server no longer counts the reply as stored, so this also takes it out of the local
    // state.
    await restoreStoredAnnotations(annotations, [replyId]);
  }
  return (await isReplyAccepted) && (await isRootAccepted);
}

/**
 * Errors are reported here and not thrown, so the caller can't tell a failed removal from a
 * successful one.
 */
async function removeAnnotation(viewer: OpenViewer, id: string, pageNumber: number, option = true) {
  try {
    // The annotation was never sent. Clear its undo steps, or an undo would restore it without its text.
    if (!option) await viewer.current?.resetAnnotations([id]);
    await viewerPlatform.removeAnnotations(viewer.current, [{ id, pageNumber }], option);
  } catch (error) {
    handleError({ error, customMessage: 'Can not remove annotation!' });
  }
}

/**
 * Takes a page index that starts at 0, while the viewer counts from 1: index 0 becomes page number
 * 1. Errors aren't caught here and reach the caller.
 */
const setFlagHiddenForAnnotation = async (
  viewer: OpenViewer,
  id: string,
  pageIndex: number,
  flagValue: boolean,
): Promise<unknown> =>
  viewer.current?.setFlagsForAnnotations([
    { id, pageNumber: pageIndex + 1, flag: Config.AnnotationFlags.hidden, flagValue },
  ]);

/**
 * Resolves to undefined both when no viewer is present and when the selection fails; only the
 * failure is reported.
 */
export async function selectAnnotation(viewer: OpenViewer, id: string, pageIndex: number) {
  try {
    return await viewer.current?.selectAnnotation(id, pageIndex + 1);
  } catch (error) {
    handleError({ error, customMessage: 'Can not select this annotation' });
  }
}

interface ThreadReference {
  id: string;
  parentId?: string;
}

/** Opens the thread of an annotation. Resolves to its root. */
export async function openThread(viewer: OpenViewer, comments: CommentDialogs, { id, parentId }: ThreadReference) {
  // The store is read after this wait, so that the lookup includes annotations that exist only in
  // the file.
  await getDefaultXfdfInFileIfNecessary(viewer);
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const threads = createAnnotationMap(commentsObject, normalAnnotationsObject);
  // For replies that exist only in the file, the viewer doesn't know the parent.
  const root = threads[parentId || id] ?? Object.values(threads).find(({ replyLists }) => replyLists[id]);
  // Callers rely on undefined here: resumeDrafts takes it to mean that the comment was deleted,
  // and keeps the reply's text for copying.
  if (!root) return undefined;
  const { annotationId } = root;
  // The root decides which panel opens, even if a reply was pressed.
  const content = commentsObject[annotationId] ? ModalCommentContent.comments : ModalCommentContent.annotations;
  comments.requestedThread.set({ content, annotationId });
  return root;
}

export const commentThreads: CreateViewerFeature = ({ annotations, comments, viewer }) => {
  const openPanel = async (content: ModalCommentContent) => {
    await getDefaultXfdfInFileIfNecessary(viewer);
    comments.requestedThread.set({ content, annotationId: '' });
  };

  return {
    eventHandlers: {
      onCommentHistoryPressed: () => void openPanel(ModalCommentContent.comments),
      onNotesHistoryPressed: () => void openPanel(ModalCommentContent.annotations),
      // Only the first annotation of a selection counts. With an empty selection, pressed is
      // undefined and nothing opens.
      onAnnotationMenuPress({ annotationMenu, annotations: [pressed] }) {
        if (annotationMenu === Config.AnnotationMenu.note && pressed) void openThread(viewer, comments, pressed);
      },
    },
    contextValues: {
      toggleResolveComment: (root, isResolved) => toggleResolveComment(annotations, root, isResolved),
      removeAnnotation: (id, pageNumber, option) => removeAnnotation(viewer, id, pageNumber, option),
      setFlagHiddenForAnnotation: (id, pageIndex, flagValue) =>
        setFlagHiddenForAnnotation(viewer, id, pageIndex, flagValue),
      selectAnnotation: (id, pageIndex) => selectAnnotation(viewer, id, pageIndex),
      exportAnnotations: async (choice) => viewer.current?.exportAnnotations(choice),
      // Without a viewer, this and the next method return a fallback, so callers needn't handle
      // undefined.
      getTopToolbarBottomY: async () => (await viewer.current?.getTopToolbarBottomY()) ?? 0,
      getMoreButtonFrame: async () => (await viewer.current?.getMoreButtonFrame()) ?? NO_FRAME,
    },
  };
};
