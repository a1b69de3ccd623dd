import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { fetchShareesAction } from './shareesSaga';
import { readSharedDocument } from './shareView';

export const useSharedDocument = (documentId: string) =>
  useAppSelector((state) => readSharedDocument(state, documentId));

/** Parameters of the screens that open from a share screen. */
export interface SharedDocumentParams {
  documentId: string;
  /** True if the document belongs to a Zurava or team. */
  isOrg?: boolean;
}

/** Returns the document of a screen that opened from a share screen. Reloads it if another one has taken its place. */
export function useDocumentOfScreen({ documentId, isOrg }: SharedDocumentParams) {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const document = useSharedDocument(documentId);
  const isReplaced = !document._id;
  useEffect(() => {
    if (isFocused && isReplaced) dispatch(fetchShareesAction({ isPersonal: !isOrg }, { documentId }));
  }, [isFocused, isReplaced, documentId, isOrg, dispatch]);
  return document;
}
