/*
 * Works out, without side effects, what the user is asked before documents are removed and which
 * request follows. removalOf chooses between two sets of rules: one looks closely at a single
 * document, the other judges a whole selection by its tab and workspace. In both, the first
 * matching branch returns, so the order of the branches is part of the rule.
 */
import { DocumentFilterTypes, DocumentTypes, RoleOfDocument, RoleOrgFilter } from '@/state/document/documentEnums';
import type { DocumentData, OrganizationData, OrgSelect } from '@/state/records';
import { getOrgOfDoc } from '../documentRoles';

const { MyDocument, Shared, Starred, Team, Zurava } = DocumentFilterTypes;

/** The tab, workspace and team in which the user removes documents. */
export interface RemovalView {
  tab: DocumentFilterTypes;
  userId: string | undefined;
  workspace: { _id?: string; isPersonal?: boolean };
  organization: OrganizationData | undefined;
  organizations: OrgSelect[];
  team: { _id: string } | undefined;
}

export interface Removal {
  question: { title: string; content: string; labelButtonYes: 'Delete' | 'Remove' };
  /**
   * `leave` only ends the user's own access. Otherwise, the documents are removed on behalf of `clientId`: with the
   * user's id, only their own personal documents are deleted, and their access to others ends. If `isNotify` is
   * undefined, the user decides whether other members are notified.
   */
  request: 'leave' | { clientId: string | undefined; isNotify?: boolean; orgName?: string };
}

/** True if removing the document deletes it for everyone, not only for the user. */
export function isDeletedForEveryone({ roleOfDocument, documentType }: DocumentData) {
  // Role and type are compared in upper case. If both are missing nothing matches, and the
  // document counts as one that the user merely leaves.
  const type = documentType?.toUpperCase();
  return (
    roleOfDocument?.toUpperCase() === RoleOfDocument.OWNER ||
    type === DocumentTypes.Organization ||
    type === DocumentTypes.OrganizationTeam
  );
}

const FOR_EVERYBODY = 'Your collaborators can no longer access this document. This action cannot be undone.';
const FOR_THE_USER = 'You can no longer access this document. This action cannot be undone.';

const deletionPrompt = (name: string): Removal['question'] => ({
  title: `Are you sure you want to delete ${name} document?`,
  content: FOR_EVERYBODY,
  labelButtonYes: 'Delete',
});

const leavePrompt = (name: string): Removal['question'] => ({
  title: `Are you sure you want to remove ${name} document from view?`,
  content: FOR_THE_USER,
  labelButtonYes: 'Remove',
});

function isSharedWithUser(document: DocumentData, { organizations }: RemovalView) {
  // For types other than Organization, isShared alone decides. A shared Organization document
  // counts unless the user's role there is MEMBER; if no organization is found, the role is
  // undefined and the document counts too. Such a document gets this far just on the Team tab,
  // since removalOfDocument handles it earlier elsewhere.
  if (!document.isShared || document.documentType !== DocumentTypes.Organization) return !!document.isShared;
  return getOrgOfDoc({ organizations, currentDocument: document })?.userRole !== RoleOrgFilter.MEMBER;
}

function removalOfDocument(document: DocumentData, view: RemovalView): Removal {
  const { tab, userId, workspace, organization, organizations, team } = view;
  const { name, documentType, clientId } = document;
  // A team's document is recognized by its type on other tabs as well, while on the Team tab with
  // a team selected every document counts as the team's.
  const isTeams = (tab === Team && !!team) || documentType === DocumentTypes.OrganizationTeam;
  // Team removals are sent with isNotify false, and the user is not asked about it.
  const isNotify = !isTeams;
  // Comes first because the tab says nothing about who owns a starred document, so the document's
  // own fields decide. A personal document shared with the user as EDITOR gets the leave prompt
  // and the user's id; an Organization document of `harbor` gets the delete prompt and `harbor`.
  if (tab === Starred) {
    return {
      question: isDeletedForEveryone(document) ? deletionPrompt(name) : leavePrompt(name),
      request: { clientId: document.isPersonal ? userId : clientId, isNotify },
    };
  }
  if (tab === Shared) return { question: leavePrompt(name), request: 'leave' };
  // On the Zurava tab the document's clientId must belong to one of the user's organizations. The
  // type check below catches Organization documents on the remaining tabs too.
  const isOnZuravaTab =
    tab === Zurava && !!organization && organizations.some((own) => own.organization?._id === clientId);
  // Team documents are kept out of this branch, so that they are removed on behalf of the team and
  // not of the organization.
  if (!isTeams && (isOnZuravaTab || documentType === DocumentTypes.Organization)) {
    const orgName = organization?.name ?? '';
    return {
      question: {
        title: `Are you sure you want to remove ${name} document from ${orgName} Zurava?`,
        content: FOR_EVERYBODY,
        labelButtonYes: 'Remove',
      },
      request: { clientId, orgName },
    };
  }
  // Reached by a shared document outside the Shared and Starred tabs, for example one found by a
  // search on MyDocument. The request is the same as on the Shared tab.
  if (isSharedWithUser(document, view)) return { question: deletionPrompt(name), request: 'leave' };
  // On MyDocument the user's id is used even inside an organization's workspace, whose own id
  // would name the wrong owner.
  const owner = tab === MyDocument ? userId : workspace._id;
  return { question: deletionPrompt(name), request: { clientId: isTeams ? team?._id : owner, isNotify } };
}

function removalOfSelection(documents: DocumentData[], view: RemovalView): Removal {
  const { tab, userId, workspace, organization, team } = view;
  // Needs at least one document, since destructuring an empty array throws here. The selection bar
  // keeps to this by disabling Delete at a count of 0. Only the first document's name is ever
  // shown.
  const [{ name }] = documents;
  const areSeveral = documents.length > 1;
  // Outside the personal workspace, these two tabs treat the whole selection as the
  // organization's: the clientId comes from the organization, not from the documents.
  if (!workspace.isPersonal && (tab === Zurava || tab === Starred)) {
    const orgName = organization?.name ?? '';
    return {
      question: {
        title: `Are you sure to remove ${areSeveral ? 'these documents' : name} from ${orgName} Zurava?`,
        content: FOR_EVERYBODY,
        labelButtonYes: 'Remove',
      },
      request: { clientId: organization?._id, orgName },
    };
  }
  const isTeams = tab === Team && !!team;
  const single = tab === Shared ? leavePrompt(name) : deletionPrompt(name);
  // Overrides the title and the label only. The content still comes from `single`, so several
  // documents on the Shared tab keep the text about the user's own access.
  const several = { title: 'Are you sure to remove these documents?', labelButtonYes: 'Remove' } as const;
  // On the Shared tab the user's own id ends their access, even inside an organization's
  // workspace.
  const owner = tab === Shared || tab === MyDocument ? userId : workspace._id;
  return {
    question: areSeveral ? { ...single, ...several } : single,
    request: { clientId: isTeams ? team._id : owner, isNotify: !isTeams },
  };
}

/**
 * Returns the confirmation and the request for removing documents, from a document's menu or from the selection bar.
 */
export const removalOf = (documents: DocumentData[], view: RemovalView, isSelection: boolean): Removal =>
  isSelection ? removalOfSelection(documents, view) : removalOfDocument(documents[0], view);
