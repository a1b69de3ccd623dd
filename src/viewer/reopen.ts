import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentLoadingParams } from './opening/openingParams';
import { openedDocument, type ViewerSession } from './ViewerSession';

/** Opens the document anew, as the service has it now. */
export function reopenDocument({ password }: ViewerSession) {
  const params: DocumentLoadingParams = { documentId: openedDocument()._id, defaultPassword: password.get() };
  NavigationService.replace(RouteName.DOCUMENT_LOADING, params);
}
