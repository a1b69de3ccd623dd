/*
 * Takes the user out of the selected Zurava when they lose their membership. There are two ways to
 * find out: the live event, and a request after each reconnect, since an event may have been
 * missed while offline. Both end in the same leave function, which closes the screens, resets the
 * workspace and the tab, and finally shows a notice. The request also refreshes the Zurava if the
 * user is still a member.
 */
import { openFolderId } from '@/documents/documentListRequest';
import { useDocumentList } from '@/documents/useDocumentList';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { getOrganizationByUrlApi } from '@/organizations/organizationApi';
import { REMOVE_ORGANIZATION_MEMBER } from '@/organizations/organizationGraphql';
import { toOrgSelect } from '@/organizations/workspaceChoiceSaga';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import type { LiveUpdates } from '@/services/graphql/liveUpdates';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { dispatch, getState } from '@/services/storeAccess';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { setNewOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getTab } from '@/state/home/homeSelectors';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { isShareScreenOpen, SHARE_SCREENS } from '@/state/navigation/shareScreens';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useNoticeAfterReading } from './useNoticeAfterReading';

const showRemovedFromZurava = (name: string) =>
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

/** Closes what depends on access to the Zurava: a folder, a search in it, or a document's share screen. */
function closeScreensOfZurava() {
  // Read once, so the second check sees the document as it was before the folder closed.
  const state = getState();
  if (openFolderId(state)) NavigationService.popToTop();
  // Compared with false, because isPersonal can be missing while no document is loaded. The share
  // screens then stay open.
  if (isShareScreenOpen() && state.document.documentDetail.isPersonal === false)
    SHARE_SCREENS.forEach(NavigationService.leave);
}

/** Leaves the selected Zurava after the user was removed from it. */
export function useLeavingZurava() {
  const showLater = useNoticeAfterReading();
  const { onRefreshOrgAfterBeRemoved } = useDocumentList();

  // The screens close first, while the state still describes the folder and the document that were
  // opened in the Zurava. The notice comes last, when the app no longer shows the Zurava.
  const leave = ({ url, name }: LiveUpdates['removeOrgMember']['organization']) => {
    closeScreensOfZurava();
    onRefreshOrgAfterBeRemoved(url);
    // The tab shows a team of this Zurava.
    if (getTab(getState()) === DocumentFilterTypes.Team) dispatch(setTab(DocumentFilterTypes.MyDocument));
    showLater(() => showRemovedFromZurava(name));
  };

  /** Updates the selected Zurava and its teams after events may have been missed. Leaves it if the user was removed. */
  const renewZurava = async () => {
    const { url, name } = getOrgSelect(getState())?.organization ?? {};
    // In the personal workspace there is no Zurava, so there is nothing to renew.
    if (!url || !name) return;
    // The user can switch workspace while the request is running. If harbor was requested and
    // castell is selected when the answer arrives, storing it would switch the user back to
    // harbor, and an error would make them leave castell.
    const isSelected = () => getOrgSelect(getState())?.organization?.url === url;
    try {
      const { data } = await getOrganizationByUrlApi(url);
      const organization = data?.getOrganizationByUrl?.orgData;
      if (organization && isSelected()) dispatch(setNewOrgSelect({ org: toOrgSelect(organization) }));
    } catch (error) {
      // Only a refusal proves that the user was removed. After any other error, such as a lost
      // connection, the Zurava stays selected as it was.
      if (extractError(error).code === ERROR_CODE.NO_PERMISSION && isSelected()) leave({ url, name });
    }
  };

  return { leave, renewZurava };
}

/** Leaves the selected Zurava when the user is removed from it. */
export function useDeleteMemberOrgSubscription() {
  const { leave, renewZurava } = useLeavingZurava();
  useLiveSubscription<'removeOrgMember'>({
    operation: REMOVE_ORGANIZATION_MEMBER,
    keyId: useAppSelector(getOrgSelect)?.organization?._id,
    // Follows the selected Zurava: after a switch, the subscription is for the new id.
    toVariables: (orgId) => ({ orgId }),
    onData: ({ removeOrgMember }) => leave(removeOrgMember.organization),
  });
  // Makes up for a removal that happened while the connection was down.
  useRefetchOnReconnect(renewZurava);
}
