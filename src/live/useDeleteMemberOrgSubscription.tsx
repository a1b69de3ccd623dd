import { useContext } from 'react';
import { useDocumentList } from '@/documents/useDocumentList';
import { REMOVE_ORGANIZATION_MEMBER } from '@/organizations/organizationOperations';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { getState } from '@/services/storeAccess';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { GlobalContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useLiveSubscription } from './useLiveSubscription';

const tellOfRemoval = (name: string) =>
  ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Oops, your access permission has been expired',
    renderContent: () => (
      <Text center gray>
        You were removed from <Text type="body2_semiBold">{name}</Text> Zurava.
      </Text>
    ),
    labelButtonYes: 'Ok',
  });

/** Leaves the selected Zurava when the user is removed from it. */
export function useDeleteMemberOrgSubscription() {
  const { onRefreshOrgAfterBeRemoved } = useDocumentList();
  const { currentDocType, setCurrentDocType } = useContext(GlobalContext);
  useLiveSubscription<{ removeOrgMember: { organization: { url: string; name: string } } }>({
    operation: REMOVE_ORGANIZATION_MEMBER,
    keyId: useAppSelector(getOrgSelect)?.organization?._id,
    toVariables: (orgId) => ({ orgId }),
    onData: ({ removeOrgMember: { organization } }) => {
      onRefreshOrgAfterBeRemoved(organization.url);
      const isPersonal = !getState().authentication.organizationSelect;
      // Neither a Zurava's own tabs nor the team on screen have anything to show any more.
      if (
        currentDocType === DocumentFilterTypes.Team ||
        (isPersonal && currentDocType === DocumentFilterTypes.Zurava)
      ) {
        setCurrentDocType(DocumentFilterTypes.MyDocument);
      }
      tellOfRemoval(organization.name);
    },
  });
}
