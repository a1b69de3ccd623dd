import { CRASH_LOG_EVENT, Crashlog } from '@/services/crashlog';
import { ModalReloadViewerService } from '@/services/dialogs/modalReloadViewerService';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentLoadingParams } from './opening/openingParams';
import { openedDocument, type ViewerSession } from './ViewerSession';

/** Opens the document anew, as the service has it now. */
export function reopenDocument({ password }: ViewerSession) {
  const params: DocumentLoadingParams = { documentId: openedDocument()._id, defaultPassword: password.get() };
  NavigationService.replace(RouteName.DOCUMENT_LOADING, params);
}

/** Somebody has stored another content: until the user loads it, the screen stays as it is. */
export function offerUpdatedFile(session: ViewerSession) {
  if (session.isOutdated) return;
  session.isOutdated = true;
  LocalStorageService.save(StorageKey.isRedactionMode, true);
  Crashlog.trackEvents({ eventName: CRASH_LOG_EVENT.RELOAD_DOCUMENT_VIEW_EVENT_REDACTION, eventInfo: '' });
  void session.viewer.current?.onShowReloadDocumentNotice();
  ModalReloadViewerService.open('This file has been updated.\nReload to view the latest version.');
}
