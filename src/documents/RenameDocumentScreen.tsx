/*
 * Connects the rename form of `useRenameDocument` to the general `NameScreen`. The form is spread
 * last, so a prop it returns would override the title or field settings given here.
 */
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { NameScreen } from '@/ui/components/NameScreen';
import { type RenameDocumentParams, useRenameDocument } from './useRenameDocument';

/**
 * Defined outside the component so that the hook gets the same function on each render.
 */
const leave = () => NavigationService.leave(RouteName.RENAME_DOCUMENT);

export function RenameDocument({ route }: { route: { params: RenameDocumentParams } }) {
  const form = useRenameDocument(route.params, leave);
  return (
    <NameScreen title="Rename Document" fieldProps={{ placeholder: 'Document name', clearIcon: true }} {...form} />
  );
}
