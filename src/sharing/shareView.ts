import { shallowEqual } from 'react-redux';
import { getTeamSelected } from '@/state/authentication/authenticationSelectors';
import type { DocumentDetail } from '@/state/document/documentState';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { typedSelect } from '@/state/typedEffects';
import type { ShareView } from './sharingRules';

const lowerCased = (text: string | undefined) => text?.toLowerCase();

const noDocument: DocumentDetail = {};

/** Returns the document of a share screen, or an empty record while another screen works on a different one. */
export const readSharedDocument = ({ document: { documentDetail } }: RootState, documentId: string) =>
  documentDetail._id === documentId ? documentDetail : noDocument;

/** The same for sagas. */
export const selectSharedDocument = (documentId: string) =>
  typedSelect((state) => readSharedDocument(state, documentId));

/** Collects what the sharing rules depend on. Most of it is undefined until the document is loaded. */
export function readShareView(state: RootState, detail: DocumentDetail): ShareView {
  const { document, authentication, organization } = state;
  const { currentUser, organizationSelect } = authentication;
  const { clientId, ownerId, roleOfDocument, service, isPersonal } = detail;
  const invited = document.documentDetail._id === detail._id ? document.peopleInvitedList : [];
  // Links and notifications also open documents of Zuravas and teams that aren't selected.
  const isOwner = (_id?: string) => !!clientId && _id === clientId;
  const memberships = [organizationSelect, ...organization.organizations];
  const membership = memberships.find((one) => isOwner(one?.organization?._id));
  const teamSelected = getTeamSelected(state);
  const teams = memberships.flatMap((one) => one?.organization?.teams ?? []);
  const team = [teamSelected, ...teams].find((one) => isOwner(one?._id));
  return {
    isOrg: isPersonal === false,
    userId: currentUser._id,
    ownerId,
    service,
    documentRole: lowerCased(roleOfDocument),
    invitedRole: lowerCased(invited.find(({ _id }) => _id === currentUser._id)?.role),
    isMyOrg: !!membership,
    isMyTeam: !!team,
    orgRole: lowerCased(membership?.role),
    teamRole: lowerCased((team ?? teamSelected)?.roleOfUser),
  };
}

export const useShareView = (document: DocumentDetail) =>
  useAppSelector((state) => readShareView(state, document), shallowEqual);
