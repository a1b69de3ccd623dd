/*
 * Holds the state of the mention popup and lets other code show it, close it and pass on the typed
 * text through the shared `MentionPopupCommentRef`. The typed text feeds a delayed search, whose
 * result takes the place of the viewer's suggestions. Closing resets the search, so the next
 * opening starts from the suggestions again. The position comes from measuring the field that was
 * passed with the options.
 */
import { useContext, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type LayoutRectangle, useWindowDimensions } from 'react-native';
import { getMentionListApi, type MentionCandidate } from '@/documents/documentsApi';
import { afterInteractions } from '@/platform/afterInteractions';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { ViewerContext } from '@/viewer/ViewerContext';
import { MentionPopupCommentRef, type MentionPopupOptions } from './mentionPopupService';

const TYPING_PAUSE = 500;

/** The people found for what is typed, everybody until then. */
function useMentionSearch() {
  const { suggestions } = useContext(ViewerContext);
  const { _id: documentId = '' } = useAppSelector(getDocumentDetailState);
  const [filter, setFilter] = useState('');
  const [found, setFound] = useState<MentionCandidate[]>();
  const [isSearching, setIsSearching] = useState(false);

  useEffect(() => {
    if (!filter) return;
    // Turns false when the filter or the document changes, or on unmount. A request under way
    // isn't cancelled, so its late answer has to be ignored, or it would replace the result of a
    // newer filter.
    let isWanted = true;
    const search = async () => {
      setIsSearching(true);
      try {
        const { data } = await getMentionListApi({ documentId, searchKey: filter });
        if (isWanted) setFound(data?.getMentionList?.mentionList ?? []);
      } catch {
        // Those found before stay.
      } finally {
        if (isWanted) setIsSearching(false);
      }
    };
    // Each change restarts the pause: "b" followed by "bo" within 500 ms searches only for "bo".
    const timer = setTimeout(search, TYPING_PAUSE);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [filter, documentId]);

  const restart = () => {
    setFilter('');
    setFound(undefined);
    setIsSearching(false);
  };
  // An empty search result is kept and shows nobody; only `undefined` falls back to the
  // suggestions.
  return { people: found ?? suggestions, isSearching, setFilter, restart };
}

function useFieldRectangle(field: MentionPopupOptions['field'] | undefined) {
  const [rectangle, setRectangle] = useState<LayoutRectangle>();
  const { width, height } = useWindowDimensions();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned window moves the field
  useEffect(() => {
    field?.current?.measureInWindow((x, y, fieldWidth, fieldHeight) =>
      setRectangle({ x, y, width: fieldWidth, height: fieldHeight }),
    );
  }, [field, width, height]);
  // The state still holds the last rectangle after closing, so it is given out only while there is
  // a field.
  return field && rectangle;
}

export function useMentionPopup() {
  const [options, setOptions] = useState<MentionPopupOptions>();
  const stopOpening = useRef(() => {});
  const { restart, ...search } = useMentionSearch();
  const close = () => {
    // Stops an opening that is still waiting for interactions to end, which would otherwise show
    // the popup after it was closed.
    stopOpening.current();
    setOptions(undefined);
    restart();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: everything used stays the same
  useImperativeHandle(
    MentionPopupCommentRef,
    () => ({
      show(wanted) {
        stopOpening.current = afterInteractions(() => setOptions(wanted));
      },
      close,
      setCurrentValue: search.setFilter,
    }),
    [],
  );

  return {
    ...search,
    field: useFieldRectangle(options?.field),
    close,
    pick(email: string) {
      options?.onPressYes(email);
      close();
    },
  };
}
