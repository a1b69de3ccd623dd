import { getMentionListApi } from '@/comments/commentsApi';
import type { CommentDialogs } from '../session/CommentDialogs';
import { openedDocument } from '../session/openedDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';

/** If loading fails, the previous candidates stay. */
export async function loadMentionCandidates({ mentionCandidates }: CommentDialogs, documentId: string) {
  const answer = await getMentionListApi({ documentId }).catch(() => undefined);
  const people = answer?.data?.getMentionList?.mentionList;
  if (people && openedDocument()._id === documentId) mentionCandidates.set(people);
}

export const mentionCandidates: CreateViewerFeature = ({ comments }) => {
  const lookedUp = new Set<string>();
  let isLoading = false;

  async function refreshSuggestions(missing?: string[]) {
    const { _id: documentId } = openedDocument();
    if (!documentId || missing?.every((address) => lookedUp.has(address))) return;
    for (const address of missing ?? []) lookedUp.add(address);
    if (isLoading) return;
    isLoading = true;
    await loadMentionCandidates(comments, documentId);
    isLoading = false;
  }

  return { contextValues: { refreshSuggestions } };
};
