/*
 * Records where chosen files should go, and decides whether the members there are told about them.
 * The destination is a snapshot of the store, and decideNotifyMembers works from it, not from the
 * screen that is open by then. Just the organization's details are looked up afresh by their id.
 */
import { ModalNotifyUploadToMemberService } from '@/services/dialogs/modalNotifyUploadToMemberService';
import { currentUserId } from '@/services/requests/currentUser';
import { getState } from '@/services/storeAccess';
import { getCurrentOrgUser, getOrgSelect, getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getFolderSelectedState } from '@/state/folder/folderSelectors';
import { getTab } from '@/state/home/homeSelectors';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { UploadStackItem } from './uploadStackItem';

export type UploadDestination = Pick<
  UploadStackItem,
  'ownerId' | 'currentDocType' | 'folderId' | 'teamId' | 'orgId' | 'userInfo'
>;

/**
 * Returns the visible workspace, team or folder. Call it when files are chosen: the user may go elsewhere before they
 * are uploaded.
 */
export function readUploadDestination(): UploadDestination {
  const state = getState();
  const { _id: userId = '', isPersonal = false } = getCurrentOrgUser(state);
  return {
    ownerId: currentUserId(),
    currentDocType: getTab(state),
    folderId: getFolderSelectedState(state)?._id,
    teamId: getTeamSelected(state)?._id,
    orgId: getOrgSelect(state)?.organization?._id,
    userInfo: { userId, isPersonal },
  };
}

/**
 * Searches the selected organization first, then the list of memberships. Gives undefined if the
 * id isn't among them.
 */
function findZurava(orgId?: string) {
  const { authentication, organization } = getState();
  return [authentication.organizationSelect, ...organization.organizations].find(
    (membership) => membership?.organization?._id === orgId,
  )?.organization;
}

export const zuravaName = (orgId?: string) => findZurava(orgId)?.name;

/** Resolves to true if the members should be notified about the uploads. */
export async function decideNotifyMembers({ currentDocType, orgId, userInfo }: UploadDestination) {
  // The order matters: teams are notified without a question, and other places outside an
  // organization never are. The stored choice and the dialog concern organizations alone.
  if (currentDocType === DocumentFilterTypes.Team) return true;
  if (currentDocType !== DocumentFilterTypes.Zurava || userInfo.isPersonal) return false;
  // A stored false is an answer too, so the check is against undefined and not for a falsy value.
  const stored = LocalStorageService.getBoolean(StorageKey.notifyUploadOrg);
  if (stored !== undefined) return stored;
  const zurava = findZurava(orgId);
  // With one member, or an unknown number, there is nobody to ask about. The dialog appears from
  // two members on.
  if (!zurava?.totalMember || zurava.totalMember < 2) return false;
  return ModalNotifyUploadToMemberService.show({ zurava });
}
