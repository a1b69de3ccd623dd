/*
 * Loads the people who can be mentioned in a document and reloads them when unknown emails turn
 * up. Each email triggers at most one reload, and loads never overlap.
 */
import { getMentionListApi } from '@/comments/commentsApi';
import type { CommentDialogs } from '../session/CommentDialogs';
import type { CreateViewerFeature } from '../session/viewerFeature';

/** If loading fails, the previous candidates stay. */
export async function loadMentionCandidates({ mentionCandidates }: CommentDialogs, documentId: string) {
  const answer = await getMentionListApi({ documentId }).catch(() => undefined);
  const people = answer?.data?.getMentionList?.mentionList;
  if (people) mentionCandidates.set(people);
}

export const mentionCandidates: CreateViewerFeature = ({ comments, viewer }) => {
  const lookedUp = new Set<string>();
  let isLoading = false;

  async function refreshSuggestions(missing?: string[]) {
    const { documentId } = viewer;
    // Without a list, the load goes ahead. With emails a and b, it is skipped only if both were
    // looked up before.
    if (!documentId || missing?.every((email) => lookedUp.has(email))) return;
    for (const email of missing ?? []) lookedUp.add(email);
    if (isLoading) return;
    isLoading = true;
    await loadMentionCandidates(comments, documentId);
    // Failed requests are caught in loadMentionCandidates, so the flag is cleared after them too.
    isLoading = false;
  }

  return { contextValues: { refreshSuggestions } };
};
