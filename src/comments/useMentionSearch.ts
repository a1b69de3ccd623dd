import { type RefObject, useContext, useEffect, useState } from 'react';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { getMentionListApi, type MentionCandidate } from './commentsApi';

const SEARCH_DEBOUNCE_MS = 500;

/**
 * Returns the people found for the typed text, or everyone before the first search. `last` keeps the result for the
 * next time the popup opens.
 */
export function useMentionSearch(filter: string, last: RefObject<MentionCandidate[] | undefined>) {
  const { document, suggestions, refreshSuggestions } = useContext(ViewerContext);
  const { _id: documentId = '' } = document;
  const [found, setFound] = useState(last.current);
  const [isSearching, setIsSearching] = useState(false);

  useEffect(() => {
    refreshSuggestions();
  }, [refreshSuggestions]);

  useEffect(() => {
    if (!filter) return;
    let isWanted = true;
    const search = async () => {
      setIsSearching(true);
      // If the search fails, keep the previous result.
      const answer = await getMentionListApi({ documentId, searchKey: filter }).catch(() => undefined);
      if (!isWanted) return;
      if (answer) {
        last.current = answer.data?.getMentionList?.mentionList ?? [];
        setFound(last.current);
      }
      setIsSearching(false);
    };
    const timer = setTimeout(search, SEARCH_DEBOUNCE_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
      setIsSearching(false);
    };
  }, [filter, documentId, last]);

  return { people: found ?? suggestions, isSearching };
}
