/*
 * Builds the menu entries that copy or move the document on screens of their own. Both are
 * disabled unless the document's service is DocService.LOCAL, and copying also goes through
 * withAccount.
 */
import { DocumentPermission } from '@/documents/documentPermissions';
import { DocService } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { withAccount } from '../sharing';
import type { ViewerMenuEntry } from './viewerMenu';

// Copies and moves need the file, which a cloud drive keeps.

export const makeACopyEntry: ViewerMenuEntry = ({ session, document }) => ({
  id: 'makeACopy',
  title: 'Make a copy',
  icon: 'copy',
  line: true,
  disable: document.service !== DocService.LOCAL,
  onPress: withAccount(session, () => NavigationService.navigate(RouteName.MAKE_A_COPY, { document })),
});

/**
 * Both conditions must hold: a LOCAL document without the MOVE permission still gives a disabled
 * row.
 */
export const moveEntry: ViewerMenuEntry = ({ document, hasPermission }) => ({
  id: 'move',
  title: 'Move',
  icon: 'basic-move',
  line: true,
  disable: document.service !== DocService.LOCAL || !hasPermission(DocumentPermission.MOVE),
  // The route takes a list, even for one document.
  onPress: () => NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: [document] }),
});
