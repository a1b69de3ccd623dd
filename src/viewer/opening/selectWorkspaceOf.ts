import { dispatch, getState } from '@/services/storeAccess';
import { setOrgSelect, setTeamSelected } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { getOrganizationByUrl } from '@/state/organization/organizationSlice';
import type { DocumentData, OrgSelect } from '@/state/records';

/**
 * The server decides in which workspace it creates a document. Selects it, so that the user finds the document in the
 * list.
 */
export function selectWorkspaceOf({ belongsTo }: DocumentData) {
  if (!belongsTo) return;
  const { workspaceId, location } = belongsTo;
  dispatch(setTeamSelected(undefined));
  dispatch(setTab(DocumentFilterTypes.MyDocument));
  if ((workspaceId || undefined) === getState().authentication.organizationSelect?.organization?._id) return;
  const select = (org?: OrgSelect) => dispatch(setOrgSelect({ org }));
  if (!workspaceId) select();
  else if (location?.url) dispatch(getOrganizationByUrl({ url: location.url, callbackSuccess: select }));
}
