import { openFolderId } from '@/documents/documentListRequest';
import { useDocumentList } from '@/documents/useDocumentList';
import { REMOVE_ORGANIZATION_MEMBER } from '@/organizations/organizationOperations';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { dispatch, getState } from '@/services/storeAccess';
import { useLiveSubscription } from '@/services/useLiveSubscription';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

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
  useLiveSubscription<{ removeOrgMember: { organization: { url: string; name: string } } }>({
    operation: REMOVE_ORGANIZATION_MEMBER,
    keyId: useAppSelector(getOrgSelect)?.organization?._id,
    toVariables: (orgId) => ({ orgId }),
    onData: ({ removeOrgMember: { organization } }) => {
      // A folder of the Zurava, or a search in it, would only be refused from now on.
      if (openFolderId(getState())) NavigationService.popToTop();
      onRefreshOrgAfterBeRemoved(organization.url);
      const state = getState();
      const tab = getTab(state);
      const isPersonal = !state.authentication.organizationSelect;
      // Neither a Zurava's own tabs nor the team on screen have anything to show any more.
      if (tab === DocumentFilterTypes.Team || (isPersonal && tab === DocumentFilterTypes.Zurava)) {
        dispatch(setTab(DocumentFilterTypes.MyDocument));
      }
      tellOfRemoval(organization.name);
    },
  });
}
