import { type RefObject, useEffect, useRef, useState } from 'react';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { getCommentsObjectState, getNormalAnnotationsObject } from '@/state/viewer/viewerSelectors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import { type ReplyDraft, replyDrafts } from '../commentDrafts';
import { isWritingMode, ModalCommentContent, ModalCommentMode, type RequestedThread } from './panelModes';
import { type ReplyEditorHandle, saveReplyDraft } from './replyEditorHandle';

/** The neighbour of a thread that is gone: the nearest before it, else the nearest behind it. */
function neighbourOf(goneId: string, before: string[], now: string[]) {
  const place = before.indexOf(goneId);
  const isThere = (id: string) => now.includes(id);
  return before.slice(0, Math.max(place, 0)).findLast(isThere) ?? before.slice(place + 1).find(isThere);
}

const findEntry = (root?: AnnotationDetail, id = '') => (root?.annotationId === id ? root : root?.replyLists[id]);

/** False once somebody has deleted what was answered or rewritten. */
export const canResumeDraft = ({ editedId }: ReplyDraft, thread?: AnnotationDetail) =>
  !!thread && (!editedId || !!findEntry(thread, editedId));

interface PanelState {
  mode: ModalCommentMode;
  /** The entry that is rewritten. */
  edited?: AnnotationDetail;
  /** The thread that is written in, and those behind it. */
  replyThread?: AnnotationDetail;
  idsAfter?: string[];
}

/** What the open panel shows, and how that changes. */
export function useThreadsPanel(asked: RequestedThread, written: RefObject<ReplyEditorHandle | null>) {
  const isTabletWindow = useCheckIsWindowTablet();
  const comments = useAppSelector(getCommentsObjectState);
  const annotations = useAppSelector(getNormalAnnotationsObject);
  const { _id: documentId = '' } = useAppSelector(getDocumentDetailState);
  const isComments = asked.content === ModalCommentContent.comments;
  const map = isComments ? comments : annotations;

  const panelStateFor = (mode: ModalCommentMode, thread?: AnnotationDetail, edited?: AnnotationDetail): PanelState => {
    if (!thread || !isWritingMode(mode)) return { mode, edited };
    const ids = Object.keys(map);
    return { mode, edited, replyThread: thread, idsAfter: ids.slice(ids.indexOf(thread.annotationId) + 1) };
  };
  /** A thread opens with the words that wait in it. */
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

  // A reply that was refused comes back into the open panel, unless the next one is being written there already.
  const [lastRequested, setLastRequested] = useState(asked);
  const [editorCount, setEditorCount] = useState(0);
  if (asked !== lastRequested) {
    setLastRequested(asked);
    const next = openingStateOf(map[asked.annotationId]);
    const place = { annotationId: replyThread?.annotationId ?? '', editedId: edited?.annotationId };
    // Nothing is typed there yet: another box begins with the words that came back.
    if (replyDrafts.find(documentId, place)?.isInterrupted) setEditorCount(editorCount + 1);
    else if (next.replyThread && !isWriting) {
      select(asked.annotationId);
      setPanelState(next);
    }
  }

  const found = isWriting ? map[replyThread.annotationId] : undefined;
  const threads = Object.values(map);
  if (isWriting && !found) {
    // It stays where it was, even if somebody deletes it meanwhile.
    const place = threads.findIndex(({ annotationId }) => idsAfter.includes(annotationId));
    threads.splice(place < 0 ? threads.length : place, 0, replyThread);
  }
  const selected = threads.find(({ annotationId }) => annotationId === selectedId);
  // As it is by now: somebody may have moved or resolved it meanwhile.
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
    /** Counted from 1; 0 when the selected thread isn't there. */
    position: selected ? threads.indexOf(selected) + 1 : 0,
    /** Somebody has deleted what is being answered or edited. */
    isTargetDeleted:
      isWriting && (!found || (!!editObject?.isReplyComment && !found.replyLists[editObject.annotationId])),
    mode,
    editObject,
    /** Each begins with what waits in its place. */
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
