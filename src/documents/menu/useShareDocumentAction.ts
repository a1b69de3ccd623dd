import { setLoadingApp } from '@/state/app/appSlice';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { getDocumentDetail, resetDocumentDetail, updateDocsList } from '@/state/document/documentSlice';
import { getTabDocType } from '@/state/home/homeSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { DocumentData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { openShareScreen } from '../openShareScreen';

/** Shares a document of a list. The list may be older than the user's role, so that is asked for first. */
export function useShareDocumentAction() {
  const dispatch = useAppDispatch();
  const docType = useAppSelector(getTabDocType);

  const shareAs = (document: DocumentData) => {
    const { _id: docId, roleOfDocument } = document;
    dispatch(updateDocsList({ type: 'update', behavior: 'update', docId, docType, params: { roleOfDocument } }));
    openShareScreen(document, () => dispatch(resetDocumentDetail()));
  };

  return (document: DocumentData) => {
    if (document.isPersonal && document.roleOfDocument?.toUpperCase() === RoleOfDocument.OWNER) {
      openShareScreen(document);
      return;
    }
    const uncover = () => dispatch(setLoadingApp(false));
    dispatch(setLoadingApp(true));
    dispatch(
      getDocumentDetail({
        documentId: document._id,
        withoutAnnotations: true,
        callBackPermissionSuccess: (fresh) => {
          uncover();
          shareAs(fresh);
        },
        callBackPermissionFail: () =>
          NavigationService.navigate(RouteName.REQUEST_ACCESS_DOCUMENT, { documentId: document._id }),
        callBackFailure: uncover,
      }),
    );
  };
}
