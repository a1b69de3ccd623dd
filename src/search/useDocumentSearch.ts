import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { openFolderId, refreshListAction } from '@/documents/documentListRequest';
import { useDocumentFolder } from '@/documents/useDocumentFolder';
import { useDocumentList } from '@/documents/useDocumentList';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { FetchType } from '@/state/document/documentEnums';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { useStableCallback } from '@/ui/useStableCallback';

interface DocumentSearchOptions {
  /** Debounce delay in milliseconds. */
  delay: number;
  results: { hasNextPage: boolean; cursor: string; searchKey?: string; hasFirstLoaded: boolean };
}

/** Searches the current list when the user stops typing. Ignores input that is only white space. */
export function useDocumentSearch({ delay, results }: DocumentSearchOptions) {
  const { getInputForDocList, onRefresh, handleFetchMore } = useDocumentList();
  const [text, setText] = useState('');
  // Separate from the loading flags of requests, because an earlier request may end while the user is typing.
  const [isTyping, setIsTyping] = useState(false);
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

  const { dispatch, getState } = useStore<RootState>();
  const { onRefresh: loadFolders } = useDocumentFolder();
  const { name: screen } = useRoute();
  const isInFront = useAppSelector(({ app }) => app.currentScreen === screen);
  // Documents may have been deleted or renamed meanwhile.
  useRefetchOnReconnect(() => {
    if (!searchKey) return;
    dispatch(refreshListAction(getState(), searchKey));
    if (!openFolderId(getState())) loadFolders(searchKey, null);
  }, isInFront);

  const change = (changed: string) => {
    const key = changed.trim();
    setText(changed);
    setIsTyping(!!key);
    clearTimeout(pause.current);
    if (!key) return;
    // Not cleared on unmount, so that the results are ready when the user returns.
    pause.current = setTimeout(() => {
      setIsTyping(false);
      search(key);
    }, delay);
  };

  return {
    text,
    isTyping,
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
