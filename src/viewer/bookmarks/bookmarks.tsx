/*
 * Links the viewer's bookmark events to the stored bookmarks of the document. An event removes
 * bookmarks at once, adds them at once, or puts page numbers into an observable that opens a
 * dialog asking for a name; the dialog's answer then leads to adding or discarding. Both adding
 * and removing dispatch the same action, which carries the entries before and after the change. If
 * it fails, the callbacks first put the viewer back and then show the stored bookmarks again. The
 * dialog component also holds the subscription that brings in bookmarks changed elsewhere.
 */
import { ObservableValue, useObservable } from '@/platform/basics/observableValue';
import { ToastService } from '@/services/dialogs/toastService';
import { handleError } from '@/services/errors/handleError';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch } from '@/services/storeAccess';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  TAG_NAME_CLICK,
  TRACKING_EVENT,
} from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { updateBookmarks } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { listBookmarks, readBookmarks } from '@/state/document/pageBookmarks';
import { useAppSelector } from '@/state/storeHooks';
import { showStoredBookmarks } from '../collaboration/storedBookmarks';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedPages } from '../session/SharedPages';
import { signedInUser } from '../session/signedInUser';
import { useViewerDocument } from '../session/useViewerDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { SUB_UPDATE_BOOKMARK } from '../session/viewerGraphql';
import { ModalTextInput } from './ModalTextInput';

/**
 * An added bookmark must not end up with an empty name, because removeBookmarks uses the empty
 * message to ask for removal.
 */
const UNTITLED = 'Untitled';

/**
 * Builds the shared part of the action for adding and removing. It looks up the signed-in user's
 * own entry on the given pages, so other people's bookmarks there stay out of the change. The
 * looked-up entries go along unchanged as `earlier`, and copies with the new message become
 * `bookmarks`; the spread matters, since both lists are needed side by side.
 */
function describeChange(
  { _id: documentId = '', bookmarks: stored, pageRevision }: DocumentDetail,
  pageNumbers: number[],
  rename: (earlierName: string) => string,
) {
  const { email = '' } = signedInUser();
  const earlier = readBookmarks(
    stored,
    pageNumbers.map((page) => ({ page, email })),
  );
  const bookmarks = earlier.map((bookmark) => ({ ...bookmark, message: rename(bookmark.message) }));
  return { documentId, bookmarks, earlier, pageRevision };
}

/** The viewer shows a new bookmark at once. Removes it if the user cancels or the server rejects it. */
function discard(viewer: OpenViewer, pageNumbers: number[]) {
  // Without a running viewer the optional call gives undefined, which Promise.all accepts, so
  // nothing happens. If one page fails, the calls for the other pages have already been made.
  Promise.all(pageNumbers.map((page) => viewer.current?.discardAddBookmark(page))).catch((error) =>
    handleError({ error, customMessage: 'Can not discard change bookmark!' }),
  );
}

/**
 * The name is chosen per page. With name '' and an earlier name 'Intro' the bookmark stays
 * 'Intro'; if the earlier name is empty too, it becomes 'Untitled'. A given name replaces both.
 */
function addBookmarks(pages: SharedPages, pageNumbers: number[], name = '') {
  const { viewer } = pages;
  dispatch(
    updateBookmarks({
      // Without a name, keeps that of a bookmark that was meanwhile made on another device.
      ...describeChange(viewer.document, pageNumbers, (earlierName) => name || earlierName || UNTITLED),
      callBackSuccess() {
        void TrackingEvent.logEvent(TRACKING_EVENT.BOOKMARK, {
          documentId: viewer.documentId,
          bookmarkedPageNumber: String(pageNumbers[0]),
        });
        ToastService.success({ msg: `Page ${pageNumbers[0]} bookmarked` });
      },
      callBackFailure() {
        discard(viewer, pageNumbers);
        // The pages may have moved meanwhile, so this may have removed the bookmark of another page.
        showStoredBookmarks(pages);
      },
    }),
  );
}

/**
 * Removal is an update too: the entries stay in the action, with '' as their message.
 */
function removeBookmarks(pages: SharedPages, pageNumbers: number[]) {
  const { viewer } = pages;
  dispatch(
    updateBookmarks({
      ...describeChange(viewer.document, pageNumbers, () => ''),
      callBackSuccess() {
        // Removing several pages together succeeds without a toast.
        if (pageNumbers.length === 1) ToastService.success({ msg: `Page ${pageNumbers[0]} unbookmarked` });
      },
      callBackFailure() {
        // Puts the icons back from the document's own list, not from `pageNumbers` alone, because
        // the viewer needs whole entries. This relies on the saga calling back after the
        // optimistic change has been undone, so that the removed entries are in the list again.
        for (const entry of listBookmarks(viewer.document.bookmarks)) {
          if (pageNumbers.includes(Number(entry.page))) void viewer.current?.addBookmark(JSON.stringify(entry));
        }
        showStoredBookmarks(pages);
      },
    }),
  );
}

/**
 * The subscription is keyed by the document's id, which is '' as long as the document has none.
 */
function useRemoteBookmarks(pages: SharedPages) {
  const clientId = useAppSelector(getCurrentUserId);
  const { _id: documentId = '' } = useViewerDocument(pages.viewer);
  useLiveSubscription<'updateBookmark'>({
    operation: SUB_UPDATE_BOOKMARK,
    keyId: documentId,
    toVariables: () => ({ input: { clientId, documentId } }),
    // The page revision that comes with the event is handed on together with the list, since
    // bookmarks refer to pages by number.
    onData({ updateBookmark: { bookmarks } }, { pageRevision }) {
      showStoredBookmarks(pages, { bookmarks, pageRevision });
    },
  });
}

interface BookmarkNameProps {
  pages: SharedPages;
  pagesToName: ObservableValue<number[] | undefined>;
}

/**
 * The subscription hook runs before the check for page numbers, so remote bookmarks are followed
 * even while no dialog is shown. Moving it into the dialog would limit it to the time of naming.
 */
function BookmarkName({ pages, pagesToName }: BookmarkNameProps) {
  const pageNumbers = useObservable(pagesToName);
  useRemoteBookmarks(pages);
  // An undefined result means the user cancelled, and the new bookmarks are discarded. An empty
  // name is still a confirmation: '  ' is trimmed to '' and addBookmarks picks the fallback.
  // Closing sets the observable to undefined, which unmounts the dialog.
  return (
    pageNumbers && (
      <ModalTextInput
        title={`Add a bookmark to Page${pageNumbers.length > 1 ? 's' : ''} ${pageNumbers.join(', ')}`}
        content="Find pages that you’ve saved for later"
        placeholder="Add your bookmark name here"
        labelYes="Bookmark"
        onResult={(name) =>
          name === undefined ? discard(pages.viewer, pageNumbers) : addBookmarks(pages, pageNumbers, name.trim())
        }
        onClosed={() => pagesToName.set(undefined)}
      />
    )
  );
}

export const bookmarks: CreateViewerFeature = ({ pages }) => {
  /** New bookmarks that still need a name, by page number. */
  const pagesToName = new ObservableValue<number[] | undefined>(undefined);
  // While the dialog is open, pages can be moved or deleted, so the waiting page numbers have to
  // follow. Otherwise the name would go to whatever page now has the old number.
  pages.moveListeners.add((mapPageIndex) => {
    const moved = (pagesToName.get() ?? []).flatMap((page) => {
      // Page numbers start at 1, indexes at 0. Page 3 is looked up as index 2; if that is now
      // index 4, page 5 is kept. An undefined index drops the page from the list.
      const index = mapPageIndex(page - 1);
      return index === undefined ? [] : index + 1;
    });
    // An empty array is truthy and would leave the dialog open with no page in its title, so
    // undefined is set instead.
    pagesToName.set(moved.length > 0 ? moved : undefined);
  });

  return {
    eventHandlers: {
      onUserBookmarkEvent({ onUserBookmarkEventType, pageNumbers, byPassTitleInputPopUp }) {
        void TrackingEvent.logEventClick({
          elementName: ELEMENT_NAME_CLICK.BOOKMARK,
          elementPurpose: ELEMENT_PURPOSE_CLICK.BOOKMARK,
          tagName: TAG_NAME_CLICK.ICON,
          elementValue: 'Bookmark',
        });
        // Removal is checked first, so the flag for skipping the name matters just for adding. In
        // the last case nothing is stored yet; that waits for the dialog's answer.
        if (onUserBookmarkEventType === 'onUserBookmarkRemovePage') removeBookmarks(pages, pageNumbers);
        else if (byPassTitleInputPopUp) addBookmarks(pages, pageNumbers);
        else pagesToName.set(pageNumbers);
      },
    },
    overlay: <BookmarkName pages={pages} pagesToName={pagesToName} />,
  };
};
