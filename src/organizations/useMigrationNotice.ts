import { getState } from '@/services/storeAccess';
import {
  setOrgSelect,
  setTeamSelected,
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

  /**
   * The service keeps the acknowledgement. Nobody waits for it: if it can't, the notice comes again with the next start.
   * Which of the two notices it was decides what is remembered here.
   */
  const acknowledge = () => {
    const { organizationSelect, currentUser } = getState().authentication;
    const organization = organizationSelect?.organization;
    if (!organization) return;
    ToolTipMigrationDocumentService.close();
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
          if (!selection.organization.teams?.length) {
            dispatch(setTeamSelected(undefined));
            dispatch(setTab(DocumentFilterTypes.MyDocument));
            ToolTipMigrationDocumentService.show({ type: 1 });
          }
        },
      }),
    );

  return { acknowledge, showMigratedDocuments };
}
