import { DocumentPermission } from '@/documents/documentPermissions';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { chooseCopyTarget } from '../cloud/copyDocument';
import { withAccount } from '../sharing';
import type { ViewerMenuEntry } from '../viewerMenuEntry';

export const makeACopyEntry: ViewerMenuEntry = ({ session }) => ({
  id: 'makeACopy',
  title: 'Make a copy',
  icon: 'copy',
  line: true,
  onPress: withAccount(session, () => void chooseCopyTarget(session)),
});

export const moveEntry: ViewerMenuEntry = ({ document, hasPermission }) => ({
  id: 'move',
  title: 'Move',
  icon: 'basic-move',
  line: true,
  disable: !hasPermission(DocumentPermission.MOVE),
  onPress: () => NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: [document] }),
});
