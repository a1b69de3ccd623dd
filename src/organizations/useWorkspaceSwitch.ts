import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { getOrganizationByUrl, setIsChangingOrg } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';

/** Waits until the sheet has closed, so that reloading the lists doesn't disturb its animation. */
const CLOSING_DELAY_MS = 300;

export function useWorkspaceSwitch() {
  const dispatch = useAppDispatch();

  const finishSwitch = (selection?: OrgSelect) => {
    if (selection?.organization) {
      dispatch(setOrgSelect({ org: selection }));
    }
    dispatch(setIsChangingOrg(false));
  };

  const selectZurava = ({ url = '', teams }: OrganizationData) =>
    setTimeout(() => {
      dispatch(setIsChangingOrg(true));
      dispatch(getOrganizationByUrl({ url, callbackSuccess: finishSwitch, callbackFailure: finishSwitch }));
      if (!teams?.length) dispatch(setTab(DocumentFilterTypes.MyDocument));
    }, CLOSING_DELAY_MS);

  const selectPersonal = () => setTimeout(() => dispatch(setOrgSelect({ org: undefined })), CLOSING_DELAY_MS);

  return { selectZurava, selectPersonal };
}
