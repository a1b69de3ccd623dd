import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { delay } from '@/services/requestHelpers';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentLoadingParams } from '../openingParams';
import { openedDocument, type ViewerSession } from '../ViewerSession';

/** A slow phone takes seconds while it also has to write the file. */
const VIEW_STATE_TIMEOUT_MS = 5000;

/** Where the user reads and works. A page that has broken down doesn't answer. */
export const findViewState = ({ viewer }: ViewerSession) =>
  Promise.race([viewer.current?.getViewState(), delay(VIEW_STATE_TIMEOUT_MS).then(() => undefined)]).catch(
    () => undefined,
  );

/** Opens the document anew, as the service has it now, where the person was in it. */
export async function reopenDocument(session: ViewerSession, documentId = openedDocument()._id) {
  const initialViewState = await findViewState(session);
  // The user has left, or the session has ended: signing in again reopens the document.
  if (!session.viewer.current || !documentId) return;
  const params: DocumentLoadingParams = { documentId, defaultPassword: session.password.get(), initialViewState };
  NavigationService.replace(RouteName.DOCUMENT_LOADING, params);
}

/** Somebody has stored another content: until the user loads it, the screen stays as it is. */
export function promptToReload(session: ViewerSession) {
  if (session.pages.isOutdated) return;
  session.pages.isOutdated = true;
  LocalStorageService.save(StorageKey.isRedactionMode, true);
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.RELOAD_DOCUMENT_VIEW_EVENT_REDACTION, eventInfo: '' });
  void session.viewer.current?.onShowReloadDocumentNotice();
  ModalReloadViewerService.open('This file has been updated.\nReload to view the latest version.');
}
