/*
 * Holds the state of a rename form and saves the new name. Each edit is validated at once, and
 * saving validates again, strips the file's own extension and dispatches the rename. Only the
 * success callback of that action closes the form and passes the name on to the cloud file, so the
 * form stays open until then.
 */
import { useState } from 'react';
import { renameCloudFile } from '@/cloud/driveFileName';
import { ToastService } from '@/services/dialogs/toastService';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { REGEX_VALIDATED_NAME } from '@/services/texts/linkPatterns';
import { renameDocument } from '@/state/document/documentSlice';
import { convertMimeTypeToLowerCase, extensionOfMimeType } from '@/state/document/fileNameExtension';
import { getTabDocType } from '@/state/home/homeSelectors';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { validateName } from './validateName';

export interface RenameDocumentParams {
  documentId: string;
  /** Including the extension. */
  documentName: string;
  documentMimeType?: string;
  /** Storage provider of the file. */
  documentService?: string;
  documentRemoteId?: string;
}

/** Photos from phones may have an invalid MIME type. */
const mimeTypeOf = ({ documentMimeType = '' }: RenameDocumentParams) =>
  ['false', 'image/jpg'].includes(documentMimeType) ? 'image/jpeg' : documentMimeType;

/**
 * Skips the base name and the dot: if "Scan.PDF" has the base name "Scan", the slice starts at 5
 * and gives "pdf". A name without an extension gives an empty string.
 */
const extensionIn = (name: string) => name.slice(getNameWithoutTypeFile(name).length + 1).toLowerCase();

/** Removes the file's own extension from the typed name. Any other extension becomes part of the name. */
function withoutOwnExtension(typed: string, params: RenameDocumentParams) {
  const mimeType = mimeTypeOf(params);
  // The extension may come from the old name or from the MIME type. For "Scan.pdf", a typed
  // "Invoice.pdf" becomes "Invoice", while "Invoice.v2" stays whole.
  const own = [extensionIn(params.documentName), convertMimeTypeToLowerCase(mimeType), extensionOfMimeType(mimeType)];
  const extension = extensionIn(typed);
  return extension && own.includes(extension) ? getNameWithoutTypeFile(typed) : typed;
}

/** Calls `close` once the name is saved, or if it hasn't changed. */
export function useRenameDocument(params: RenameDocumentParams, close: () => void) {
  const dispatch = useAppDispatch();
  const docType = useAppSelector(getTabDocType);
  const oldName = getNameWithoutTypeFile(params.documentName);
  const [name, setName] = useState(oldName);
  const [fault, setFault] = useState<string>();
  const [isTouched, setIsTouched] = useState(false);

  const change = (text: string) => {
    setName(text);
    setFault(validateName(text));
    setIsTouched(true);
  };

  const finish = (newName: string) => {
    close();
    const { documentService: service, documentRemoteId: remoteId } = params;
    // The toast is shown here only if `renameCloudFile` returns a falsy value.
    if (!renameCloudFile({ service, remoteId }, newName, mimeTypeOf(params))) {
      ToastService.success({ msg: 'Document name has been changed' });
    }
  };

  const save = () => {
    // Checked again because `save` can run before any edit, when `change` hasn't validated the
    // name.
    const found = validateName(name);
    setFault(found);
    if (found) return;
    const typed = name.replace(REGEX_VALIDATED_NAME, '');
    const newDocumentName = withoutOwnExtension(typed, params);
    // The old name can itself end with an extension, as in "Scan.pdf.pdf".
    if (typed === oldName || newDocumentName === oldName) {
      close();
      return;
    }
    const { documentId } = params;
    const mimeType = mimeTypeOf(params);
    dispatch(
      renameDocument({
        documentId,
        newDocumentName,
        mimeType,
        oldName,
        // Uses the name that was sent, even if the field is edited before the answer arrives.
        callBackSuccess: () => finish(newDocumentName),
        docType,
      }),
    );
  };

  // Saving stays disabled until the first edit, and for a name of spaces only.
  return { name, fault, change, save, canSave: isTouched && !!name.trim(), forgetFault: () => setFault(undefined) };
}
