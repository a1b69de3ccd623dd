/*
 * Derives a folder role from the type of owner, then looks up the permissions of that role.
 * Personal folders depend on who owns the folder, the others on the user's role in the selected
 * team or organization. The store is read on each call, so an instance kept across a workspace
 * change answers for the new workspace, while `type` and `folder` stay as passed.
 */
import { getTeamSelected } from '@/state/authentication/authenticationSelectors';
import { RoleOrgFilter, RoleTeamFilter } from '@/state/document/documentEnums';
import { FolderOwnerType, type FolderPermission, FolderRole, FolderRolePermissions } from '@/state/folder/folderEnums';
import type { FolderData } from '@/state/records';
import { getState } from './storeAccess';

/**
 * The type includes undefined so that a missing role can be looked up too; it then counts as not
 * managing.
 */
const managingRoles: (string | undefined)[] = [
  RoleOrgFilter.ORGANIZATION_ADMIN,
  RoleOrgFilter.BILLING_MODERATOR,
  RoleTeamFilter.ADMIN,
];

/** What the user can do in the current workspace with folders of one type of owner. */
export class FolderPermissions {
  readonly type: FolderOwnerType;
  readonly folder: Partial<FolderData> | null;

  constructor({ type, folder = null }: { type: FolderOwnerType; folder?: Partial<FolderData> | null }) {
    this.type = type;
    this.folder = folder;
  }

  getUserRole() {
    const state = getState();
    const { modeSelectTeam, organizationSelect } = state.authentication;
    return modeSelectTeam ? getTeamSelected(state)?.roleOfUser : organizationSelect?.role;
  }

  /**
   * Null and `{}` both stand for a folder that doesn't exist yet and count as the user's own. A
   * folder with any field must carry the user's id in `ownerId`.
   */
  isFolderOwner() {
    const isNew = !this.folder || Object.keys(this.folder).length === 0;
    return isNew || this.folder?.ownerId === getState().authentication.currentUser._id;
  }

  isManager() {
    return managingRoles.includes(this.getUserRole());
  }

  getRole(): FolderRole {
    switch (this.type) {
      case FolderOwnerType.PERSONAL:
        return this.isFolderOwner() ? FolderRole.OWNER : FolderRole.SHARED;
      case FolderOwnerType.ORGANIZATION:
      case FolderOwnerType.TEAM:
        return this.isManager() ? FolderRole.MANAGER : FolderRole.MEMBER;
      default:
        throw new Error('Type is invalid.');
    }
  }

  getPermissions() {
    return FolderRolePermissions[this.getRole()];
  }

  hasPermission(permission: FolderPermission) {
    return this.getPermissions().has(permission);
  }
}
