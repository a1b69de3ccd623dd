/*
 * Draws a dot on a new document and, about five seconds after mounting, dispatches `newUpload:
 * false` for it to the folder or tab list it belongs to. The dots don't each have a timer:
 * callbacks registered in the same go gather in the module-wide array `together`, and one timer
 * runs them all. The component never hides itself, so its parent has to stop rendering it once the
 * document has changed.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { DocType, DocumentFilterTypes } from '@/state/document/documentEnums';
import { updateDocsList } from '@/state/document/documentSlice';
import { updateFolderDoc } from '@/state/folder/folderSlice';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';

interface AlertDotProps {
  docId: string;
  gridViewMode?: boolean;
  currentDocType: DocumentFilterTypes;
}

const DURATION = 5000;

/**
 * Every tab other than the first two shares the last list.
 */
const listOfTab = (tab: DocumentFilterTypes) => {
  if (tab === DocumentFilterTypes.MyDocument) return DocType.MyDocs;
  return tab === DocumentFilterTypes.Team ? DocType.TeamDocs : DocType.ZuravaDocs;
};

let together: (() => void)[] = [];

/** Clears all dots of a batch together, so that the list re-renders only once. */
function clearLater(clear: () => void) {
  together.push(clear);
  // Only the first callback schedules the microtask. If 20 rows mount together, the other 19 just
  // join the array before it runs.
  if (together.length > 1) return;
  queueMicrotask(() => {
    const clears = together;
    // Emptied before the wait, so that a dot mounted during the five seconds starts a new batch
    // and gets its full time.
    together = [];
    setTimeout(() => {
      for (const clearOne of clears) clearOne();
    }, DURATION);
  });
}

/** Marks a new document. Disappears by itself. */
export function AlertDot({ docId, gridViewMode, currentDocType }: AlertDotProps) {
  const dispatch = useAppDispatch();
  // Keeps the screen as it was at mount. Following later navigation would run the effect again and
  // send the update to the wrong list.
  const [isInFolder] = useState(useAppSelector(getCurrentScreenState) === RouteName.FOLDER_DOCUMENT_LIST);

  useEffect(() => {
    const seen = { newUpload: false };
    // Not cancelled on unmount: documents that have scrolled out of view must lose their dot, too.
    clearLater(() => {
      dispatch(
        isInFolder
          ? updateFolderDoc({ type: 'update', document: seen, documentId: docId })
          : updateDocsList({
              type: 'update',
              params: seen,
              docId,
              docType: listOfTab(currentDocType),
              behavior: 'update',
            }),
      );
    });
  }, [docId, isInFolder, currentDocType, dispatch]);

  return <View style={[styles.dot, gridViewMode ? styles.onTile : styles.onEntry]} />;
}

const styles = StyleSheet.create({
  dot: {
    position: 'absolute',
    width: 14,
    height: 14,
    borderRadius: 7,
    borderWidth: 3,
    borderColor: Colors.PRIMARY_20,
    backgroundColor: Colors.PRIMARY,
    pointerEvents: 'none',
  },
  onEntry: { top: 0, left: 16 },
  onTile: { top: -5, left: -5 },
});
