/*
 * Provides two actions for the notices about documents that belong to a Zurava. One opens a Zurava
 * and shows the tooltip, the other closes the tooltip and records that it was seen, for whichever
 * Zurava is selected at that moment.
 */
import { getState } from '@/services/storeAccess';
import {
  setOrgSelect,
  updateHasInformedMyDocumentUploadUser,
  updateMigratedOrgUrlCurrentUser,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { getOrganizationByUrl, hideInformMyDocumentModal } from '@/state/organization/organizationSlice';
import { useAppDispatch } from '@/state/storeHooks';
import { ToolTipMigrationDocumentService } from './toolTipMigrationDocumentService';

export function useMigrationNotice() {
  const dispatch = useAppDispatch();

  /** Saves on the server that the user has seen the notice. If that fails, it returns at the next app start. */
  const acknowledge = () => {
    // Reads the store when called, so even a callback kept from an earlier render acts on the
    // current selection.
    const { organizationSelect, currentUser } = getState().authentication;
    const organization = organizationSelect?.organization;
    if (!organization) return;
    ToolTipMigrationDocumentService.close();
    // Decides which notice was seen. With `migratedOrgUrl` "harbor", acknowledging in "harbor"
    // clears that mark, while acknowledging in "castell" marks the upload notice as seen.
    const isMigratedHere = currentUser.migratedOrgUrl === organization.url;
    dispatch(isMigratedHere ? updateMigratedOrgUrlCurrentUser({}) : updateHasInformedMyDocumentUploadUser(true));
    dispatch(hideInformMyDocumentModal({ orgId: organization._id }));
  };

  const showMigratedDocuments = (url: string) =>
    dispatch(
      getOrganizationByUrl({
        url,
        callbackSuccess: (selection) => {
          if (!selection.organization) return;
          dispatch(verifyToken());
          dispatch(setOrgSelect({ org: selection }));
          // Missing teams count as none. With at least one team, the tab stays and no tooltip
          // appears.
          if (!selection.organization.teams?.length) {
            dispatch(setTab(DocumentFilterTypes.MyDocument));
            ToolTipMigrationDocumentService.show({ type: 1 });
          }
        },
      }),
    );

  return { acknowledge, showMigratedDocuments };
}
