/*
 * Holds the state of a form that duplicates one document into a chosen destination. `copy` works
 * in two phases with a flag for each: it first fetches the file if the document is in a cloud
 * drive, then dispatches the duplication. Errors come back through `errorMessage`.
 */
import { useState } from 'react';
import { fetchFileForTransfer, isInCloudDrive } from '@/cloud/storeCloudDocument';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { duplicateDocument } from '@/state/document/documentSlice';
import { duplicateDocsInFolder } from '@/state/folder/folderSlice';
import type { DocumentData } from '@/state/records';
import { useAppDispatch } from '@/state/storeHooks';
import { type DestinationItem, destinationOf, isFolder } from './destinations';
import { customComponentToastMessage } from './transferTexts';
import { useControlMoveAndMakeACopy } from './useControlMoveAndMakeACopy';

export function useMakeACopy(document: DocumentData) {
  const dispatch = useAppDispatch();
  const control = useControlMoveAndMakeACopy({ documents: [document], isMove: false });
  const { itemSelected, selectDestination, zurava } = control;
  // The initial name is computed on the first render only, so later changes to the document do not
  // overwrite what the user typed.
  const [documentName, setDocumentName] = useState(() => `Copy of ${getNameWithoutTypeFile(document.name)}`);
  const [loading, setLoading] = useState(false);
  const [errorMessage, setErrorMessage] = useState('');
  const [isFetching, setIsFetching] = useState(false);

  const copy = async () => {
    if (!itemSelected) return;
    setIsFetching(isInCloudDrive(document));
    const file = isInCloudDrive(document) ? await fetchFileForTransfer(document) : undefined;
    setIsFetching(false);
    // Without the file, a cloud document cannot be duplicated, so nothing is dispatched and the
    // form stays usable.
    if (isInCloudDrive(document) && !file) return;
    setLoading(true);
    // Shared by both actions below. `loading` stays true until the action calls `closeAction`.
    const outcome = {
      file,
      customComponentToastMessage: customComponentToastMessage(itemSelected, zurava, { isMove: false, count: 1 }),
      onFail: setErrorMessage,
      closeAction: () => setLoading(false),
      onDestinationMissing: control.onDestinationMissing,
    };
    const documentId = document._id;
    const name = { documentName, notifyUpload: false };
    // For a folder, the name lies directly in `params`; for other destinations it goes into
    // `newDocumentData`, beside the fields from `destinationOf`.
    dispatch(
      isFolder(itemSelected)
        ? duplicateDocsInFolder({ ...outcome, params: { documentId, folderId: itemSelected._id, ...name } })
        : duplicateDocument({
            ...outcome,
            params: { documentId, newDocumentData: { ...destinationOf(itemSelected), ...name } },
          }),
    );
  };

  return {
    control: {
      ...control,
      // Must come after the spread to replace the original function. The last error concerned the
      // previous destination, so choosing another one clears it.
      selectDestination: (item: DestinationItem) => {
        setErrorMessage('');
        selectDestination(item);
      },
    },
    documentName,
    setDocumentName,
    fault: documentName ? '' : 'This field is required.',
    loading,
    isFetching,
    errorMessage,
    copy,
  };
}
