import { type RefObject, useEffect, useRef, useState } from 'react';
import { useAppSelector } from '@/state/storeHooks';
import { getCommentsObjectState, getNormalAnnotationsObject } from '@/state/viewer/viewerSelectors';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import type { AnnotationDetail } from '@/xfdf/annotationDetail';
import type { UnfinishedReply } from '../unfinishedComment';
import { type AskedThread, isWritingMode, ModalCommentContent, ModalCommentMode } from './panelModes';

/** The neighbour of a thread that is gone: the nearest before it, else the nearest behind it. */
function neighbourOf(goneId: string, before: string[], now: string[]) {
  const place = before.indexOf(goneId);
  const isThere = (id: string) => now.includes(id);
  return before.slice(0, Math.max(place, 0)).findLast(isThere) ?? before.slice(place + 1).find(isThere);
}

const findEntry = (root?: AnnotationDetail, id = '') => (root?.annotationId === id ? root : root?.replyLists[id]);

/** What the open panel shows, and how that changes. */
export function useThreadsPanel(asked: AskedThread, written: RefObject<UnfinishedReply | undefined>) {
  const isTabletWindow = useCheckIsWindowTablet();
  const comments = useAppSelector(getCommentsObjectState);
  const annotations = useAppSelector(getNormalAnnotationsObject);
  const isComments = asked.content === ModalCommentContent.comments;
  const map = isComments ? comments : annotations;

  const [selectedId, select] = useState(asked.annotationId || (Object.keys(map)[0] ?? ''));
  const [unfinished, setUnfinished] = useState(asked.unfinished);
  const [edited, setEdited] = useState(() => findEntry(map[asked.annotationId], asked.unfinished?.editedId));
  const [mode, setMode] = useState<ModalCommentMode>(() => {
    if (unfinished) return edited ? ModalCommentMode.Edit : ModalCommentMode.AddReply;
    return isTabletWindow && !asked.annotationId ? ModalCommentMode.PageList : ModalCommentMode.Normal;
  });
  // The thread that is written in stays on the screen even if somebody deletes it meanwhile.
  const [answered, setAnswered] = useState(unfinished && map[asked.annotationId]);
  const isWriting = isWritingMode(mode) && !!answered;

  // A reply that was refused comes back into the open panel, unless the next one is being written there already.
  const [lastAsked, setLastAsked] = useState(asked);
  if (asked !== lastAsked) {
    setLastAsked(asked);
    const thread = map[asked.annotationId];
    if (asked.unfinished && thread && !isWriting) {
      const entry = findEntry(thread, asked.unfinished.editedId);
      select(asked.annotationId);
      setUnfinished(asked.unfinished);
      setEdited(entry);
      setMode(entry ? ModalCommentMode.Edit : ModalCommentMode.AddReply);
      setAnswered(thread);
    }
  }

  const found = isWriting ? map[answered.annotationId] : undefined;
  const threads = isWriting && !found ? [...Object.values(map), answered] : Object.values(map);
  const selected = threads.find(({ annotationId }) => annotationId === selectedId);
  // As it is by now: somebody may have moved or resolved it meanwhile.
  const editObject = edited && (findEntry(selected, edited.annotationId) ?? edited);

  const idsBefore = useRef<string[]>([]);
  useEffect(() => {
    const ids = threads.map(({ annotationId }) => annotationId);
    if (!selected && idsBefore.current.includes(selectedId)) {
      const neighbour = neighbourOf(selectedId, idsBefore.current, ids);
      if (neighbour) select(neighbour);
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
    /** With which the writing begins. */
    unfinishedText: unfinished?.text,
    written,
    select,
    changeMode(next: ModalCommentMode, entry?: AnnotationDetail) {
      setMode(next);
      setEdited(entry);
      setUnfinished(undefined);
      setAnswered(isWritingMode(next) ? selected : undefined);
    },
  };
}

export type ThreadsPanel = ReturnType<typeof useThreadsPanel>;
