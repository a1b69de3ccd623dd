/*
 * Switches to a Zurava or back to the personal workspace. A Zurava is fetched again before it is
 * selected, with a flag set in the meantime; the personal workspace needs no request.
 */
import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { getOrganizationByUrl, setIsChangingOrg } from '@/state/organization/organizationSlice';
import type { OrganizationData, OrgSelect } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';

export function useWorkspaceSwitch() {
  const dispatch = useAppDispatch();

  // Serves as both callbacks. After a failure there is no argument, and after an empty answer it
  // is `{}`; either way the old selection stays and only the flag is cleared.
  const finishSwitch = (selection?: OrgSelect) => {
    if (selection?.organization) {
      dispatch(setOrgSelect({ org: selection }));
    }
    dispatch(setIsChangingOrg(false));
  };

  const selectZurava = ({ url = '', teams }: OrganizationData) => {
    dispatch(setIsChangingOrg(true));
    dispatch(getOrganizationByUrl({ url, callbackSuccess: finishSwitch, callbackFailure: finishSwitch }));
    if (!teams?.length) dispatch(setTab(DocumentFilterTypes.MyDocument));
  };

  const selectPersonal = () => dispatch(setOrgSelect({ org: undefined }));

  return { selectZurava, selectPersonal };
}
