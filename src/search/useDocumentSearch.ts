import { useEffect, useRef, useState } from 'react';
import { useDocumentList } from '@/documents/useDocumentList';
import { FetchType } from '@/state/document/documentEnums';
import { useStableCallback } from '@/ui/useStableCallback';

interface DocumentSearchOptions {
  /** Debounce delay in milliseconds. */
  delay: number;
  /** Shows the placeholders as soon as the user types. */
  setLoading: (isLoading: boolean) => void;
  results: { hasNextPage: boolean; cursor: string; searchKey?: string; hasFirstLoaded: boolean };
}

/** Searches the current list when the user stops typing. Ignores input that is only white space. */
export function useDocumentSearch({ delay, setLoading, results }: DocumentSearchOptions) {
  const { getInputForDocList, onRefresh, handleFetchMore } = useDocumentList();
  const [text, setText] = useState('');
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  const searchKey = text.trim();

  const request = (key: string, cursor?: string) => {
    const input = getInputForDocList();
    return { ...input, query: { ...input.query, searchKey: key, ...(cursor && { cursor }) } };
  };
  const search = useStableCallback((key: string) => onRefresh(request(key), FetchType.Fetch));

  // A role change clears the results, so search again with the new permissions.
  const hadResults = useRef(false);
  useEffect(() => {
    const haveGone = hadResults.current && !results.hasFirstLoaded;
    hadResults.current = results.hasFirstLoaded;
    if (haveGone && searchKey) search(searchKey);
  }, [results.hasFirstLoaded, search, searchKey]);

  const change = (changed: string) => {
    const key = changed.trim();
    setText(changed);
    setLoading(!!key);
    clearTimeout(pause.current);
    // Not cleared on unmount, so that the results are ready when the user returns.
    if (key) pause.current = setTimeout(() => search(key), delay);
  };

  return {
    text,
    change,
    clear: () => setText(''),
    isEmptyValueSearch: !searchKey,
    isOutdated: !results.hasFirstLoaded || results.searchKey !== searchKey,
    hasNextPage: results.hasNextPage,
    searchAgain: () => search(searchKey),
    onRefresh: () => {
      if (searchKey) onRefresh(request(searchKey), FetchType.ReFetch);
    },
    handleFetchMore: () => {
      if (results.hasNextPage) handleFetchMore(request(searchKey, results.cursor));
    },
  };
}
