import { NavigationService } from '@/state/navigation/navigationService';
import { NameScreen } from '@/ui/components/NameScreen';
import { type RenameDocumentParams, useRenameDocument } from './useRenameDocument';

export function RenameDocument({ route }: { route: { params: RenameDocumentParams } }) {
  const form = useRenameDocument(route.params, NavigationService.goBack);
  return (
    <NameScreen title="Rename Document" fieldProps={{ placeholder: 'Document name', clearIcon: true }} {...form} />
  );
}
