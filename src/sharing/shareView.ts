import { shallowEqual } from 'react-redux';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import type { ShareView } from './sharingRules';

const lowerCased = (text: string | undefined) => text?.toLowerCase();

/** Collects what the sharing rules depend on. Most of it is undefined until the document is loaded. */
export function readShareView({ document, authentication }: RootState, documentId: string | undefined): ShareView {
  const { currentUser, organizationSelect, teamSelected } = authentication;
  const detail = document.documentDetail._id === documentId ? document.documentDetail : {};
  const { clientId, ownerId, roleOfDocument, service, isPersonal } = detail;
  return {
    isOrg: isPersonal === false,
    userId: currentUser._id,
    ownerId,
    service,
    documentRole: lowerCased(roleOfDocument),
    invitedRole: lowerCased(document.peopleInvitedList.find(({ _id }) => _id === currentUser._id)?.role),
    isMyOrg: !!clientId && organizationSelect?.organization?._id === clientId,
    isMyTeam: !!clientId && teamSelected?._id === clientId,
    orgRole: lowerCased(organizationSelect?.role),
    teamRole: lowerCased(teamSelected?.roleOfUser),
  };
}

export const useShareView = (documentId: string | undefined) =>
  useAppSelector((state) => readShareView(state, documentId), shallowEqual);
