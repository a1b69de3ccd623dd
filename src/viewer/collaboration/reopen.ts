import { CRASH_LOG_EVENT, Crashlog } from '@/services/errors/crashlog';
import { delay } from '@/services/requestHelpers';
import { currentUserId } from '@/services/requests/currentUser';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { OpenViewer } from '../session/OpenViewer';
import type { DocumentLoadingParams } from '../session/openingParams';
import type { SharedPages } from '../session/SharedPages';

/** Slow phones take seconds if they are also saving the file. */
const VIEW_STATE_TIMEOUT_MS = 5000;

/** Resolves to the current page, zoom and tool, or to undefined if the viewer has crashed and doesn't respond. */
export const findViewState = (viewer: OpenViewer) =>
  Promise.race([viewer.current?.getViewState(), delay(VIEW_STATE_TIMEOUT_MS).then(() => undefined)]).catch(
    () => undefined,
  );

/**
 * Reloads the document from the server and restores the view state. If another user has signed in since, they get
 * neither the password nor the areas marked for redaction.
 */
export async function reopenDocument(viewer: OpenViewer) {
  const { documentId, openedBy } = viewer;
  const initialViewState = await findViewState(viewer);
  // The user has left or was signed out. Signing in again reopens the document.
  if (!viewer.current || !documentId) return;
  const isForSameUser = !openedBy || openedBy === currentUserId();
  const params: DocumentLoadingParams = {
    documentId,
    ...(isForSameUser && { defaultPassword: viewer.password.get(), initialViewState }),
  };
  NavigationService.replace(viewer.screen, RouteName.DOCUMENT_LOADING, params);
}

/** Called when another user has stored new content. The screen stays as it is until the user reloads. */
export function promptToReload(pages: SharedPages) {
  if (pages.isOutdated) return;
  pages.isOutdated = true;
  LocalStorageService.save(StorageKey.isRedactionMode, true);
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.RELOAD_DOCUMENT_VIEW_EVENT_REDACTION, eventInfo: '' });
  void pages.viewer.current?.onShowReloadDocumentNotice();
  pages.viewer.showReloadNotice('This file has been updated.\nReload to view the latest version.');
}
