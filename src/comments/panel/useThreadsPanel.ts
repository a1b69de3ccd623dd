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
export const hasPlaceFor = ({ editedId }: ReplyDraft, thread?: AnnotationDetail) =>
  !!thread && (!editedId || !!findEntry(thread, editedId));

interface Activity {
  mode: ModalCommentMode;
  /** The entry that is rewritten. */
  edited?: AnnotationDetail;
  /** The thread that is written in, and those behind it. */
  answered?: AnnotationDetail;
  followers?: string[];
}

/** What the open panel shows, and how that changes. */
export function useThreadsPanel(asked: RequestedThread, written: RefObject<ReplyEditorHandle | null>) {
  const isTabletWindow = useCheckIsWindowTablet();
  const comments = useAppSelector(getCommentsObjectState);
  const annotations = useAppSelector(getNormalAnnotationsObject);
  const { _id: documentId = '' } = useAppSelector(getDocumentDetailState);
  const isComments = asked.content === ModalCommentContent.comments;
  const map = isComments ? comments : annotations;

  const act = (mode: ModalCommentMode, thread?: AnnotationDetail, edited?: AnnotationDetail): Activity => {
    if (!thread || !isWritingMode(mode)) return { mode, edited };
    const ids = Object.keys(map);
    return { mode, edited, answered: thread, followers: ids.slice(ids.indexOf(thread.annotationId) + 1) };
  };
  /** A thread opens with the words that wait in it. */
  const actIn = (thread?: AnnotationDetail) => {
    const reply = replyDrafts
      .all(documentId)
      .findLast((each) => each.annotationId === thread?.annotationId && hasPlaceFor(each, thread));
    if (!reply) return act(ModalCommentMode.Normal);
    const { AddReply, Edit } = ModalCommentMode;
    return reply.editedId ? act(Edit, thread, findEntry(thread, reply.editedId)) : act(AddReply, thread);
  };

  const [selectedId, select] = useState(asked.annotationId || (Object.keys(map)[0] ?? ''));
  const [activity, setActivity] = useState(() =>
    isTabletWindow && !asked.annotationId ? act(ModalCommentMode.PageList) : actIn(map[selectedId]),
  );
  const { mode, edited, answered, followers = [] } = activity;
  const isWriting = !!answered;

  // A reply that was refused comes back into the open panel, unless the next one is being written there already.
  const [lastAsked, setLastAsked] = useState(asked);
  const [boxCount, setBoxCount] = useState(0);
  if (asked !== lastAsked) {
    setLastAsked(asked);
    const next = actIn(map[asked.annotationId]);
    const place = { annotationId: answered?.annotationId ?? '', editedId: edited?.annotationId };
    // Nothing is typed there yet: another box begins with the words that came back.
    if (replyDrafts.find(documentId, place)?.isInterrupted) setBoxCount(boxCount + 1);
    else if (next.answered && !isWriting) {
      select(asked.annotationId);
      setActivity(next);
    }
  }

  const found = isWriting ? map[answered.annotationId] : undefined;
  const threads = Object.values(map);
  if (isWriting && !found) {
    // It stays where it was, even if somebody deletes it meanwhile.
    const place = threads.findIndex(({ annotationId }) => followers.includes(annotationId));
    threads.splice(place < 0 ? threads.length : place, 0, answered);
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
    isAnsweredGone:
      isWriting && (!found || (!!editObject?.isReplyComment && !found.replyLists[editObject.annotationId])),
    mode,
    editObject,
    /** Each begins with what waits in its place. */
    boxKey: `${boxCount} ${selectedId} ${edited?.annotationId}`,
    written,
    async open(annotationId: string) {
      await saveReplyDraft(written);
      select(annotationId);
      setActivity(actIn(map[annotationId]));
    },
    async changeMode(next: ModalCommentMode, entry?: AnnotationDetail) {
      await saveReplyDraft(written);
      setActivity(act(next, selected, entry));
    },
  };
}

export type ThreadsPanel = ReturnType<typeof useThreadsPanel>;
