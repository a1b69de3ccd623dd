import { ModalCommentContent } from '@/comments/panel/panelModes';
import { handleError } from '@/services/handleError';
import { dispatch, getState } from '@/services/storeAccess';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { Config } from '@/viewer-bridge/document-view/Config';
import { NO_FRAME } from '@/viewer-bridge/document-view/viewerOperations';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';
import { emitAnnotation } from '../annotations/annotationEmit';
import { importAnnotationCommand, saveUndoRedoValue } from '../annotations/annotationImport';
import { getDefaultXfdfInFileIfNecessary } from '../annotations/fileAnnotations';
import { restoreStoredAnnotations } from '../collaboration/syncAfterReconnect';
import { openedDocument } from '../openedDocument';
import type { ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';

/**
 * Resolves or reopens a thread, and adds a reply that says so. Resolves to false if the comment no longer exists or the
 * server rejects the change.
 */
async function toggleResolveComment(session: ViewerSession, seen: AnnotationItem, isResolved: boolean) {
  // Another user may have edited or deleted the comment since it was displayed.
  const root = getState().viewer.commentsObject[seen.annotationId];
  if (!root) return false;
  const { ADD, DELETE, MODIFY } = AnnotationEvent;
  const document = openedDocument();
  const text = isResolved ? 'Resolved the comment' : 'Reopened the comment';
  const rootCommand = PDFCore.toggleResolveCommentWithAction(
    root.xfdf || seen.xfdf,
    isResolved ? 'Completed' : 'None',
    MODIFY,
  );
  const reply = rootCommand && PDFCore.createReplyXfdf(rootCommand, text, root.annotationId, ADD);
  if (!reply) return false;
  const replyCommand = PDFCore.setAttributeForCommentNode(reply, 'statemodel', 'Marked');
  const replyId = PDFCore.getAnnotationIdFromXfdf(replyCommand, ADD, AnnotationNodeName.Comment);
  if (!replyId) return false;

  // Update the panels at once. If the user reopens the thread with a reply, that reply is added next.
  dispatch(
    mergeCommentsObject({
      annotations: [
        { annotationId: root.annotationId, xfdf: rootCommand },
        { annotationId: replyId, xfdf: replyCommand },
      ],
    }),
  );
  const annotationType = DocumentAnnotationTypeEnum.COMMENT;
  const isRootAccepted = emitAnnotation({ action: MODIFY, xfdfCommand: rootCommand, annotationType });
  const isReplyAccepted = emitAnnotation({ action: ADD, xfdfCommand: replyCommand, annotationType });

  const viewer = session.viewer.current;
  try {
    if (viewerPlatform.hasUndoStore) await saveUndoRedoValue(session, rootCommand, MODIFY);
    await viewer?.beginGroupingUndo();
    await importAnnotationCommand(session, rootCommand);
    await importAnnotationCommand(session, replyCommand);
  } catch (error) {
    // Other users still receive the change.
    handleError({ error, customMessage: 'Failed to import annotation command!' });
  }
  await viewer?.endGroupingUndo();
  if ((await isReplyAccepted) && !(await isRootAccepted)) {
    // The thread's state hasn't changed, so the reply would be wrong. Delete it.
    const removal = PDFCore.generateDeleteXfdfCommand(replyCommand, replyId);
    void emitAnnotation({ action: DELETE, xfdfCommand: removal, annotationType }, document);
    await restoreStoredAnnotations(session, document._id ?? '', [replyId]);
  }
  return (await isReplyAccepted) && (await isRootAccepted);
}

async function removeAnnotation({ viewer }: ViewerSession, id: string, pageNumber: number, option = true) {
  try {
    // The annotation was never sent. Clear its undo steps, or an undo would restore it without its text.
    if (!option) await viewer.current?.resetAnnotations([id]);
    await viewerPlatform.removeAnnotations(viewer.current, [{ id, pageNumber }], option);
  } catch (error) {
    handleError({ error, customMessage: 'Can not remove annotation!' });
  }
}

const setFlagHiddenForAnnotation = async (
  { viewer }: ViewerSession,
  id: string,
  pageIndex: number,
  flagValue: boolean,
): Promise<unknown> =>
  viewer.current?.setFlagsForAnnotations([
    { id, pageNumber: pageIndex + 1, flag: Config.AnnotationFlags.hidden, flagValue },
  ]);

export async function selectAnnotation({ viewer }: ViewerSession, id: string, pageIndex: number) {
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

interface MenuPress {
  annotationMenu: string;
  annotations: ThreadReference[];
}

/** Opens the thread of an annotation. Resolves to its root. */
export async function openThread(session: ViewerSession, { id, parentId }: ThreadReference) {
  await getDefaultXfdfInFileIfNecessary(session);
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const threads = createAnnotationMap(commentsObject, normalAnnotationsObject);
  // For replies that exist only in the file, the viewer doesn't know the parent.
  const root = threads[parentId || id] ?? Object.values(threads).find(({ replyLists }) => replyLists[id]);
  if (!root) return undefined;
  const { annotationId } = root;
  const content = commentsObject[annotationId] ? ModalCommentContent.comments : ModalCommentContent.annotations;
  session.requestedThread.set({ content, annotationId });
  return root;
}

export async function openCommentInCommentList(session: ViewerSession, { annotationMenu, annotations }: MenuPress) {
  const [pressed] = annotations;
  if (annotationMenu !== Config.AnnotationMenu.note || !pressed) return undefined;
  return openThread(session, pressed);
}

export const commentThreads: CreateViewerFeature = (session) => {
  const { viewer } = session;
  const openPanel = async (content: ModalCommentContent) => {
    await getDefaultXfdfInFileIfNecessary(session);
    session.requestedThread.set({ content, annotationId: '' });
  };

  return {
    eventHandlers: {
      onCommentHistoryPressed: () => void openPanel(ModalCommentContent.comments),
      onNotesHistoryPressed: () => void openPanel(ModalCommentContent.annotations),
      onAnnotationMenuPress: (press) => void openCommentInCommentList(session, press),
    },
    contextValues: {
      toggleResolveComment: (root, isResolved) => toggleResolveComment(session, root, isResolved),
      removeAnnotation: (id, pageNumber, option) => removeAnnotation(session, id, pageNumber, option),
      setFlagHiddenForAnnotation: (id, pageIndex, flagValue) =>
        setFlagHiddenForAnnotation(session, id, pageIndex, flagValue),
      selectAnnotation: (id, pageIndex) => selectAnnotation(session, id, pageIndex),
      exportAnnotations: async (choice) => viewer.current?.exportAnnotations(choice),
      getTopToolbarBottomY: async () => (await viewer.current?.getTopToolbarBottomY()) ?? 0,
      getMoreButtonFrame: async () => (await viewer.current?.getMoreButtonFrame()) ?? NO_FRAME,
    },
  };
};
