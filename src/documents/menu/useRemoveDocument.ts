/*
 * Builds the confirmation question for removing one document and, after a yes, dispatches either a
 * deletion or the end of a share. The hook reads the tab, user, workspace, organization and team
 * while rendering, and its inner functions decide with those values. `questionFor` picks one of
 * three builders by tab and document type. Each builder returns the wording together with its
 * `onPressYes`, so a new case has to supply both.
 */
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import {
  getCurrentOrgUser,
  getCurrentUserId,
  getOrgSelect,
  getTeamSelected,
} from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes, DocumentTypes, RoleOfDocument, RoleOrgFilter } from '@/state/document/documentEnums';
import { deleteDocumentList, deleteSharedDocument } from '@/state/document/documentSlice';
import { getTab, getTabDocType } from '@/state/home/homeSelectors';
import { getOrganizations } from '@/state/organization/organizationSelectors';
import type { DocumentData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { getOrgOfDoc } from '../documentRoles';
import { EVERYBODY_LOSES_ACCESS, notifyLabel, tellRemoval, YOU_LOSE_ACCESS } from './removalWords';

/** Whether removing it deletes it for everyone; otherwise it only leaves the user's view. */
export function isDeletedForEveryone({ roleOfDocument, documentType }: DocumentData) {
  // Compared in upper case, so the casing of the data doesn't matter. A missing type or role
  // becomes undefined and simply fails the comparison.
  const type = documentType?.toUpperCase();
  return (
    roleOfDocument?.toUpperCase() === RoleOfDocument.OWNER ||
    type === DocumentTypes.Organization ||
    type === DocumentTypes.OrganizationTeam
  );
}

const askForDeletion = (name: string) => ({
  title: `Are you sure you want to delete ${name} document?`,
  content: EVERYBODY_LOSES_ACCESS,
  labelButtonYes: 'Delete',
});

const askForLeaving = (name: string) => ({
  title: `Are you sure you want to remove ${name} document from view?`,
  content: YOU_LOSE_ACCESS,
  labelButtonYes: 'Remove',
});

/** Asks, and then deletes the document or takes it out of the user's view, by the tab and by who owns it. */
export function useRemoveDocument() {
  const dispatch = useAppDispatch();
  const tab = useAppSelector(getTab);
  const docType = useAppSelector(getTabDocType);
  const userId = useAppSelector(getCurrentUserId);
  const workspaceId = useAppSelector(getCurrentOrgUser)._id;
  const organization = useAppSelector(getOrgSelect)?.organization;
  const organizations = useAppSelector(getOrganizations);
  const team = useAppSelector(getTeamSelected);

  // With a team selected, the Team tab counts every document as the team's, whatever its type. In
  // other tabs the type alone decides.
  const isOfTeam = ({ documentType }: DocumentData) =>
    (!!team && tab === DocumentFilterTypes.Team) || documentType === DocumentTypes.OrganizationTeam;

  // In the Zurava tab a document of another type counts too, if its `clientId` is the id of one of
  // the user's organizations.
  const isOfZurava = ({ documentType, clientId }: DocumentData) =>
    documentType === DocumentTypes.Organization ||
    (tab === DocumentFilterTypes.Zurava &&
      !!organization &&
      organizations.some((membership) => membership.organization?._id === clientId));

  // `isShared` settles it, except for organization documents: a plain member of the owning
  // organization isn't treated as someone it was shared with. If no organization is found, the
  // role is undefined, which differs from MEMBER, so the document counts as shared.
  const isSharedWithUser = (document: DocumentData) => {
    if (!document.isShared || document.documentType !== DocumentTypes.Organization) return !!document.isShared;
    return getOrgOfDoc({ organizations, currentDocument: document })?.userRole !== RoleOrgFilter.MEMBER;
  };

  // An undefined `clientId` is sent as an empty string.
  const deleteIt = (
    document: DocumentData,
    { clientId = '', isNotify, orgName }: { clientId?: string; isNotify: boolean; orgName?: string },
  ) =>
    dispatch(
      deleteDocumentList({
        listDocIds: [document._id],
        clientId,
        isNotify,
        orgName,
        docType,
        callbackSuccess: tellRemoval,
      }),
    );

  const removeFromStarred = (document: DocumentData) => {
    // The owner comes from the document here, not from the tab as in `removeElsewhere`.
    const clientId = document.isPersonal ? userId : document.clientId;
    return {
      ...(isDeletedForEveryone(document) ? askForDeletion(document.name) : askForLeaving(document.name)),
      // The tab is Starred at this point, so `isOfTeam` comes down to the type: a team document is
      // deleted with `isNotify` false, others with true.
      onPressYes: () => deleteIt(document, { clientId, isNotify: !isOfTeam(document) }),
    };
  };

  const removeFromZurava = (document: DocumentData) => {
    const orgName = organization?.name ?? '';
    return {
      title: `Are you sure you want to remove ${document.name} document from ${orgName} Zurava?`,
      content: EVERYBODY_LOSES_ACCESS,
      labelButtonYes: 'Remove',
      checkBox: true,
      contentCheckbox: notifyLabel(organization),
      // The state of the checkbox arrives as the argument, so here the user decides about the
      // notification.
      onPressYes: (isNotify: boolean) => deleteIt(document, { clientId: document.clientId, isNotify, orgName }),
    };
  };

  const removeElsewhere = (document: DocumentData) => {
    const isSharedTab = tab === DocumentFilterTypes.Shared;
    // Used only for documents that aren't the team's; those take the team's id below.
    const owner = tab === DocumentFilterTypes.MyDocument ? userId : workspaceId;
    return {
      ...(isSharedTab ? askForLeaving(document.name) : askForDeletion(document.name)),
      onPressYes: () => {
        // Ending a share needs just the document's id, with no owner and no notification.
        if (isSharedTab || isSharedWithUser(document)) {
          dispatch(deleteSharedDocument({ documentIds: [document._id] }));
        } else {
          const isTeams = isOfTeam(document);
          deleteIt(document, { clientId: isTeams ? team?._id : owner, isNotify: !isTeams });
        }
      },
    };
  };

  const questionFor = (document: DocumentData) => {
    // Checked first, because an organization document in the Starred tab would otherwise pass
    // `isOfZurava` and get the Zurava question.
    if (tab === DocumentFilterTypes.Starred) return removeFromStarred(document);
    // A team document can pass `isOfZurava` through its `clientId`, so it is excluded explicitly
    // and goes to `removeElsewhere`, which uses the team's id.
    const isZuravas = isOfZurava(document) && !isOfTeam(document) && tab !== DocumentFilterTypes.Shared;
    return isZuravas ? removeFromZurava(document) : removeElsewhere(document);
  };

  return (document: DocumentData) =>
    ConfirmModalService.show({
      image: ImageAssets.TOAST_WARNING,
      labelButtonNo: 'Cancel',
      ...questionFor(document),
    });
}
