/*
 * Shows one bottom sheet whose content follows the target last given to `DocumentMenuRef.open`.
 * The target is kept in state, and the sheet has children only while one is set. The chosen entry
 * closes the sheet through the close function handed down to it, and the target is dropped when
 * onClosed fires. Leaving the active app state closes the sheet as well.
 */
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DocumentMenuRef, type DocumentMenuTarget } from '@/services/dialogs/documentMenuService';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { DocInfo } from '../DocInfo';
import { formatDay } from '../formatDay';
import { DocumentActionList } from './DocumentActionList';
import { FolderActionList } from './FolderActionList';
import { FolderInfoCard } from './FolderInfoCard';

interface ActionsProps {
  target: DocumentMenuTarget;
  close: BottomSheetHandle['close'];
}

function Actions({ target, close }: ActionsProps) {
  const currentUser = useAppSelector(getCurrentUser);
  const { selectedDoc, selectFolder } = target;
  // The folder wins if a target carries both. Below this branch selectedDoc is read without a
  // check, so a target without a folder must carry a document.
  if (selectFolder) {
    return (
      <>
        <FolderInfoCard {...selectFolder} createdAt={formatDay(selectFolder.createdAt)} currentUser={currentUser} />
        <FolderActionList selectedFolder={selectFolder} closeModal={close} />
      </>
    );
  }
  return (
    <>
      <DocInfo
        thumbnail={selectedDoc.thumbnail}
        name={getNameWithoutTypeFile(selectedDoc.name)}
        lastAccess={formatDay(selectedDoc.lastAccess)}
        listUserStar={selectedDoc.listUserStar}
        currentUser={currentUser}
      />
      <DocumentActionList selectedDoc={selectedDoc} closeModal={close} />
    </>
  );
}

/** Action sheet of a document or folder, shared by all lists. */
export function DocumentMenu() {
  const sheet = useRef<BottomSheetHandle>(null);
  const [target, setTarget] = useState<DocumentMenuTarget>();
  const appState = useAppStateChange();
  const { bottom } = useSafeAreaInsets();
  const close: BottomSheetHandle['close'] = (next) => sheet.current?.close(next);

  // The handle is built once. It touches just the state setter and the ref, which stay the same
  // across renders, so the empty dependency list cannot go stale.
  useImperativeHandle(
    DocumentMenuRef,
    () => ({
      open: (given) => {
        setTarget(given);
        sheet.current?.open();
      },
      close: () => sheet.current?.close(),
    }),
    [],
  );

  useEffect(() => {
    if (appState !== AppStateStatus.active) sheet.current?.close();
  }, [appState]);

  // Clearing the target in onClosed, not in close, keeps the entries rendered until the sheet
  // reports that it has closed.
  return (
    <BottomSheet ref={sheet} maxShare={0.7} accessibilityLabel="Actions" onClosed={() => setTarget(undefined)}>
      {target && (
        <View style={[styles.content, { paddingBottom: bottom }]}>
          <Actions target={target} close={close} />
        </View>
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ content: { marginBottom: 8 } });
