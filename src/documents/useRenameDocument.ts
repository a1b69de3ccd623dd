import { useContext, useState } from 'react';
import { ToastService } from '@/services/dialogs/toastService';
import { getNameWithoutTypeFile } from '@/services/fileNames';
import { REGEX_VALIDATED_NAME } from '@/services/linkPatterns';
import { setLoadingApp } from '@/state/app/appSlice';
import { renameDocument } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { useAppDispatch } from '@/state/storeHooks';
import { GlobalContext } from '@/ui/globalContext';

export interface RenameDocumentParams {
  documentId: string;
  /** With its extension. */
  documentName: string;
  documentMimeType?: string;
}

const LONGEST_NAME = 255;

function findFault(name: string) {
  if (!name) return 'This field is required';
  return name.length > LONGEST_NAME ? `This field must have no more than ${LONGEST_NAME} characters` : undefined;
}

/** Pictures taken by phones carry types that no table knows. */
const mimeTypeOf = ({ documentMimeType = '' }: RenameDocumentParams) =>
  ['false', 'image/jpg'].includes(documentMimeType) ? 'image/jpeg' : documentMimeType;

export function useRenameDocument(params: RenameDocumentParams) {
  const dispatch = useAppDispatch();
  const { getDocTypeForDispatch: docType } = useContext(GlobalContext);
  const oldName = getNameWithoutTypeFile(params.documentName);
  const [name, setName] = useState(oldName);
  const [fault, setFault] = useState<string>();
  const [isTouched, setIsTouched] = useState(false);

  const change = (text: string) => {
    setName(text);
    setFault(findFault(text));
    setIsTouched(true);
  };

  const finish = () => {
    NavigationService.goBack();
    dispatch(setLoadingApp(false));
    ToastService.success({ msg: 'Document name has been changed' });
  };

  const save = () => {
    const found = findFault(name);
    setFault(found);
    if (found) return;
    const newDocumentName = name.replace(REGEX_VALIDATED_NAME, '');
    if (newDocumentName === oldName) {
      NavigationService.goBack();
      return;
    }
    dispatch(setLoadingApp(true));
    const { documentId } = params;
    const mimeType = mimeTypeOf(params);
    dispatch(renameDocument({ documentId, newDocumentName, mimeType, oldName, callBackSuccess: finish, docType }));
  };

  return { name, fault, change, save, canSave: isTouched && !!name.trim(), forgetFault: () => setFault(undefined) };
}
