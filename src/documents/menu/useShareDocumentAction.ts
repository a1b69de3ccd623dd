/*
 * Opens the share screen for a document from a list, normally after loading its current details.
 * The fresh role is written back to the list before `openShareScreen` uses it to choose between
 * sharing and requesting permission.
 */
import { whileAppLoading } from '@/services/requests/loading';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { resetDocumentDetail, updateDocsList } from '@/state/document/documentSlice';
import { getTabDocType } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { loadDocumentDetail } from '../loadDocumentDetail';
import { openShareScreen } from '../openShareScreen';

/**
 * Gives `loadDocumentDetail` a way to open the access request screen, and a signal from the
 * loading wrapper.
 */
const loadFresh = ({ _id: documentId }: DocumentData) => {
  const requestAccess = () => NavigationService.navigate(RouteName.REQUEST_ACCESS_DOCUMENT, { documentId });
  return whileAppLoading((signal) => loadDocumentDetail(documentId, requestAccess, signal));
};

/** Shares a document from a list. Reloads it first, because the user's role may have changed. */
export function useShareDocumentAction() {
  const dispatch = useAppDispatch();
  const docType = useAppSelector(getTabDocType);

  const shareAs = (document: DocumentData) => {
    const { _id: docId, roleOfDocument } = document;
    // Only the role is copied, so the list's other fields stay as they are.
    dispatch(updateDocsList({ type: 'update', behavior: 'update', docId, docType, params: { roleOfDocument } }));
    openShareScreen(document, () => dispatch(resetDocumentDetail()));
  };

  return (document: DocumentData) => {
    // The owner of a personal document skips the reload. For others a failed load ends quietly
    // here, without opening the share screen.
    const isOwn = document.isPersonal && document.roleOfDocument?.toUpperCase() === RoleOfDocument.OWNER;
    if (isOwn) openShareScreen(document);
    else loadFresh(document).then(shareAs, () => {});
  };
}
