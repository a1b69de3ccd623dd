import { type RefObject, useContext, useEffect, useRef, useState } from 'react';
import { useAppSelector } from '@/state/storeHooks';
import { getCommentsObjectState, getNormalAnnotationsObject } from '@/state/viewer/viewerSelectors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { type ReplyDraft, replyDrafts } from '../commentDrafts';
import { isWritingMode, ModalCommentContent, ModalCommentMode, type RequestedThread } from './panelModes';
import { type ReplyEditorHandle, saveReplyDraft } from './replyEditorHandle';

/** Returns the nearest remaining thread before a deleted one, or else after it. */
function neighbourOf(goneId: string, before: string[], now: string[]) {
  const index = before.indexOf(goneId);
  const isThere = (id: string) => now.includes(id);
  return before.slice(0, Math.max(index, 0)).findLast(isThere) ?? before.slice(index + 1).find(isThere);
}

const findEntry = (root?: AnnotationDetail, id = '') => (root?.annotationId === id ? root : root?.replyLists[id]);

/** False if another user has deleted the thread or the edited entry. */
export const canResumeDraft = ({ editedId }: ReplyDraft, thread?: AnnotationDetail) =>
  !!thread && (!editedId || !!findEntry(thread, editedId));

interface PanelState {
  mode: ModalCommentMode;
  /** The entry that is being edited. */
  edited?: AnnotationDetail;
  /** The thread in which the user is writing, and the ids of those after it. */
  replyThread?: AnnotationDetail;
  idsAfter?: string[];
}

/** State of the open comments panel. */
export function useThreadsPanel(asked: RequestedThread, written: RefObject<ReplyEditorHandle | null>) {
  const isTabletWindow = useCheckIsWindowTablet();
  const comments = useAppSelector(getCommentsObjectState);
  const annotations = useAppSelector(getNormalAnnotationsObject);
  const { _id: documentId = '' } = useContext(ViewerContext).document;
  const isComments = asked.content === ModalCommentContent.comments;
  const map = isComments ? comments : annotations;

  const panelStateFor = (mode: ModalCommentMode, thread?: AnnotationDetail, edited?: AnnotationDetail): PanelState => {
    if (!thread || !isWritingMode(mode)) return { mode, edited };
    const ids = Object.keys(map);
    return { mode, edited, replyThread: thread, idsAfter: ids.slice(ids.indexOf(thread.annotationId) + 1) };
  };
  /** Opens a thread with its draft, if there is one. */
  const openingStateOf = (thread?: AnnotationDetail) => {
    const reply = replyDrafts
      .all(documentId)
      .findLast((each) => each.annotationId === thread?.annotationId && canResumeDraft(each, thread));
    if (!reply) return panelStateFor(ModalCommentMode.Normal);
    const { AddReply, Edit } = ModalCommentMode;
    return reply.editedId
      ? panelStateFor(Edit, thread, findEntry(thread, reply.editedId))
      : panelStateFor(AddReply, thread);
  };

  const [selectedId, select] = useState(asked.annotationId || (Object.keys(map)[0] ?? ''));
  const [panelState, setPanelState] = useState(() =>
    isTabletWindow && !asked.annotationId ? panelStateFor(ModalCommentMode.PageList) : openingStateOf(map[selectedId]),
  );
  const { mode, edited, replyThread, idsAfter = [] } = panelState;
  const isWriting = !!replyThread;

  // Reopen a rejected reply, unless the user is already writing another one.
  const [lastRequested, setLastRequested] = useState(asked);
  const [editorCount, setEditorCount] = useState(0);
  if (asked !== lastRequested) {
    setLastRequested(asked);
    const next = openingStateOf(map[asked.annotationId]);
    const target = { annotationId: replyThread?.annotationId ?? '', editedId: edited?.annotationId };
    // The editor for this entry is still empty. Recreate it with the rejected text.
    if (replyDrafts.find(documentId, target)?.isInterrupted) setEditorCount(editorCount + 1);
    else if (next.replyThread && !isWriting) {
      select(asked.annotationId);
      setPanelState(next);
    }
  }

  const found = isWriting ? map[replyThread.annotationId] : undefined;
  const threads = Object.values(map);
  if (isWriting && !found) {
    // Keep the thread at its position while the user is writing, even if another user deletes it.
    const index = threads.findIndex(({ annotationId }) => idsAfter.includes(annotationId));
    threads.splice(index < 0 ? threads.length : index, 0, replyThread);
  }
  const selected = threads.find(({ annotationId }) => annotationId === selectedId);
  // Use the current version, because another user may have moved or resolved the comment.
  const editObject = edited && (findEntry(selected, edited.annotationId) ?? edited);

  const idsBefore = useRef<string[]>(undefined);
  useEffect(() => {
    const ids = threads.map(({ annotationId }) => annotationId);
    const before = idsBefore.current;
    if (!selected && before) {
      const next = before.includes(selectedId) ? neighbourOf(selectedId, before, ids) : before.length === 0 && ids[0];
      if (next) select(next);
    }
    idsBefore.current = ids;
  });

  return {
    isComments,
    threads,
    selectedId,
    selected,
    /** Position of the selected thread, counted from 1. 0 if it doesn't exist. */
    position: selected ? threads.indexOf(selected) + 1 : 0,
    /** True if another user has deleted the comment that is being answered or edited. */
    isTargetDeleted:
      isWriting && (!found || (!!editObject?.isReplyComment && !found.replyLists[editObject.annotationId])),
    mode,
    editObject,
    /** React key that recreates the editor for each entry, so that it starts with the right draft. */
    editorKey: `${editorCount} ${selectedId} ${edited?.annotationId}`,
    written,
    async open(annotationId: string) {
      await saveReplyDraft(written);
      select(annotationId);
      setPanelState(openingStateOf(map[annotationId]));
    },
    async changeMode(next: ModalCommentMode, entry?: AnnotationDetail) {
      await saveReplyDraft(written);
      setPanelState(panelStateFor(next, selected, entry));
    },
  };
}

export type ThreadsPanel = ReturnType<typeof useThreadsPanel>;
