/*
 * Builds the menu entries that copy or move the document. Copying lets the user choose a target in
 * a dialog, while moving leads to a screen of its own.
 */
import { DocumentPermission } from '@/documents/documentPermissions';
import { ObservableValue } from '@/platform/basics/observableValue';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { MakeACopyOption } from '@/transfer/ModalSelectMakeACopy';
import { chooseCopyTarget } from '../cloud/copyDocument';
import type { OpenDialog } from '../session/OpenDialog';
import type { OpenViewer } from '../session/OpenViewer';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';

/**
 * Call this once per open document, as createMenu does, and not while rendering: each call starts
 * again with the default target.
 */
export function makeACopyEntry(viewer: OpenViewer, dialog: OpenDialog): ViewerMenuEntry {
  /** The last choice is kept while the document is open. */
  const target = new ObservableValue<MakeACopyOption>(MakeACopyOption.Tavix);
  return () => ({
    id: 'makeACopy',
    title: 'Make a copy',
    icon: 'copy',
    line: true,
    // Gets the observable itself and not its value, so that a new choice can be stored in it for
    // the next time.
    onPress: () => void chooseCopyTarget(viewer, dialog, target),
  });
}

export const moveEntry: ViewerMenuEntry = ({ document, hasPermission }) => ({
  id: 'move',
  title: 'Move',
  icon: 'basic-move',
  line: true,
  disable: !hasPermission(DocumentPermission.MOVE),
  onPress: () => NavigationService.navigate(RouteName.MOVE_DOCUMENTS, { documents: [document] }),
});
