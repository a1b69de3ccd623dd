import { ToastService } from '@/services/dialogs/toastService';
import { roleText } from '@/state/document/documentEnums';
import { queryGetShareesDocument, queryGetShareesOrgDocument, type ShareesResponse } from './sharingApi';

const ROLES = ['SPECTATOR', 'VIEWER', 'EDITOR', 'SHARER'];

/** Notifications contain a word such as "Edit", everything else a role such as "EDITOR". */
const rankOf = (role = '') =>
  ROLES.findIndex((candidate) => roleText[candidate] === (roleText[role.toUpperCase()] ?? role));

export const toRole = (roleOrWord = '') => ROLES[rankOf(roleOrWord)] ?? roleOrWord;

function findRole({ internalShareList, internalMemberPayload }: ShareesResponse, id: string) {
  const member = internalMemberPayload?.members?.find(({ userId }) => userId === id);
  return member?.permission ?? internalShareList?.sharees?.find(({ _id }) => _id === id)?.role;
}

/**
 * Returns the requesters for whom another user had already decided the opposite. The server doesn't report this: it
 * also confirms answers to requests that no longer exist.
 */
export async function findAnsweredOtherwise(
  documentId: string,
  requesterIds: string[],
  roles: string[],
  isAccepted: boolean,
) {
  const lists = await queryGetShareesOrgDocument(documentId)
    .catch(() => queryGetShareesDocument(documentId))
    .catch(() => undefined);
  if (!lists) return [];
  const isListComplete = !lists.internalMemberPayload?.hasNextPage;
  return requesterIds.filter((id, index) => {
    const role = findRole(lists, id);
    if (!role && !isListComplete) return false;
    const hasRequestedRole = Boolean(role) && rankOf(role) >= rankOf(roles[index]);
    return hasRequestedRole !== isAccepted;
  });
}

export function showOutcome(isAccepted: boolean, othersCount: number) {
  const word = (isDone: boolean) => (isDone ? 'accepted' : 'rejected');
  if (othersCount === 0) {
    ToastService.success({ msg: `Request has been ${word(isAccepted)}` });
    return;
  }
  const subject = othersCount > 1 ? `${othersCount} requests have` : 'Request has';
  ToastService.warning({ msg: `${subject} already been ${word(!isAccepted)} by somebody else` });
}
