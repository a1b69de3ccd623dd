import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { useObservable } from '@/platform/observableValue';
import { Crashlog } from '@/services/crashlog';
import { ToastService } from '@/services/dialogs/toastService';
import { handleError } from '@/services/handleError';
import { dispatch } from '@/services/storeAccess';
import {
  ELEMENT_NAME_CLICK,
  ELEMENT_PURPOSE_CLICK,
  TAG_NAME_CLICK,
  TRACKING_EVENT,
} from '@/services/trackingConstants';
import { TrackingEvent } from '@/services/trackingEvent';
import { useLiveSubscription } from '@/services/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { replaceBookmarks, updateBookmarks } from '@/state/document/documentSlice';
import { listBookmarks } from '@/state/document/pageBookmarks';
import type { PageBookmark } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { readAtPageRevision } from '../collaboration/readAtPageRevision';
import { ModalTextInput } from '../ModalTextInput';
import { openedDocument, signedInUser } from '../openedDocument';
import type { ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';
import { SUB_UPDATE_BOOKMARK } from '../viewerOperations';

const UNTITLED = 'Untitled';

const changesOf = (pages: number[], message: string) => {
  const { email = '' } = signedInUser();
  return pages.map((page) => ({ page, message, email }));
};

/** The viewer shows a new bookmark at once. Removes it if the user cancels or the server rejects it. */
function discard({ viewer }: ViewerSession, pages: number[]) {
  Promise.all(pages.map((page) => viewer.current?.discardAddBookmark(page))).catch((error) =>
    handleError({ error, customMessage: 'Can not discard change bookmark!' }),
  );
}

function addBookmarks(session: ViewerSession, pages: number[], message: string) {
  const { _id: documentId = '' } = openedDocument();
  dispatch(
    updateBookmarks({
      documentId,
      bookmarks: changesOf(pages, message),
      callBackSuccess() {
        void TrackingEvent.logEvent(TRACKING_EVENT.BOOKMARK, { documentId, bookmarkedPageNumber: String(pages[0]) });
        ToastService.success({ msg: `Page ${pages[0]} bookmarked` });
      },
      callBackFailure: () => discard(session, pages),
    }),
  );
}

function removeBookmarks({ viewer }: ViewerSession, pages: number[]) {
  const { _id: documentId = '' } = openedDocument();
  dispatch(
    updateBookmarks({
      documentId,
      bookmarks: changesOf(pages, ''),
      callBackSuccess() {
        if (pages.length === 1) ToastService.success({ msg: `Page ${pages[0]} unbookmarked` });
      },
      callBackFailure() {
        for (const entry of listBookmarks(openedDocument().bookmarks)) {
          if (pages.includes(Number(entry.page))) void viewer.current?.addBookmark(JSON.stringify(entry));
        }
      },
    }),
  );
}

function BookmarkName({ session }: { session: ViewerSession }) {
  const pages = useObservable(session.pagesToName);
  useRemoteBookmarks(session);
  return (
    pages && (
      <ModalTextInput
        title={`Add a bookmark to Page${pages.length > 1 ? 's' : ''} ${pages.join(', ')}`}
        content="Find pages that you’ve saved for later"
        placeholder="Add your bookmark name here"
        labelYes="Bookmark"
        onResult={(name) =>
          name === undefined ? discard(session, pages) : addBookmarks(session, pages, name.trim() || UNTITLED)
        }
        onClosed={() => session.pagesToName.set(undefined)}
      />
    )
  );
}

async function fetchBookmarks(documentId: string) {
  const { data } = await queryGetDocumentDetail(documentId);
  return data && { bookmarks: listBookmarks(data.document.bookmarks), pageRevision: data.document.pageRevision };
}

function useRemoteBookmarks(session: ViewerSession) {
  const clientId = useAppSelector(getCurrentUserId);
  const { _id: documentId = '' } = useAppSelector(getDocumentDetailState);
  useLiveSubscription<{ updateBookmark: { bookmarks: PageBookmark[] } }>({
    operation: SUB_UPDATE_BOOKMARK,
    keyId: documentId,
    toVariables: () => ({ input: { clientId, documentId } }),
    onData({ updateBookmark: { bookmarks } }, { pageRevision }) {
      let told: Awaited<ReturnType<typeof fetchBookmarks>> = { bookmarks, pageRevision };
      const read = async () => {
        const latest = told ?? (await fetchBookmarks(documentId));
        told = undefined;
        return latest;
      };
      readAtPageRevision(session, read, (latest) =>
        dispatch(replaceBookmarks({ documentId, bookmarks: latest.bookmarks })),
      ).catch(Crashlog.reportError);
    },
  });
}

export const bookmarks: CreateViewerFeature = (session) => ({
  eventHandlers: {
    onUserBookmarkEvent({ onUserBookmarkEventType, pageNumbers, byPassTitleInputPopUp }) {
      void TrackingEvent.logEventClick({
        elementName: ELEMENT_NAME_CLICK.BOOKMARK,
        elementPurpose: ELEMENT_PURPOSE_CLICK.BOOKMARK,
        tagName: TAG_NAME_CLICK.ICON,
        elementValue: 'Bookmark',
      });
      if (onUserBookmarkEventType === 'onUserBookmarkRemovePage') removeBookmarks(session, pageNumbers);
      else if (byPassTitleInputPopUp) addBookmarks(session, pageNumbers, UNTITLED);
      else session.pagesToName.set(pageNumbers);
    },
  },
  Overlay: BookmarkName,
});
