import { useEffect, useRef, useState } from 'react';
import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { findUserShare, setListUserFound } from '@/state/document/documentSlice';
import { useAppDispatch } from '@/state/storeHooks';

const SEARCH_DEBOUNCE_MS = 500;

/** Searches for people to invite while the user types an email address. */
export function useInviteeSearch(documentId: string) {
  const dispatch = useAppDispatch();
  const [text, setText] = useState('');
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);

  const search = (searchKey: string, hideLoading = false) => {
    clearTimeout(waiting.current);
    dispatch(findUserShare({ searchKey, documentId, hideLoading }));
  };

  const searchSoon = (searchKey: string) => {
    clearTimeout(waiting.current);
    waiting.current = setTimeout(() => {
      const eventInfo = JSON.stringify({ searchKey, documentId });
      Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.SEARCH_USER, eventInfo });
      search(searchKey);
    }, SEARCH_DEBOUNCE_MS);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: suggests people before the user types anything
  useEffect(() => {
    // Remove results that arrived after the previous document's screen was closed.
    dispatch(setListUserFound({ userFound: [] }));
    search('', true);
    return () => clearTimeout(waiting.current);
  }, [documentId]);

  return {
    text,
    change: (next: string) => {
      setText(next);
      searchSoon(next);
    },
    focus: () => searchSoon(text),
    clear: () => {
      setText('');
      search('');
    },
    /** Clears the field after a choice. The results stay for the next one. */
    reset: () => {
      clearTimeout(waiting.current);
      setText('');
    },
  };
}
