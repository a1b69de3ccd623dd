import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DocumentMenuRef, type DocumentMenuTarget } from '@/services/dialogs/documentMenuService';
import { getNameWithoutTypeFile } from '@/services/fileNames';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { DocInfo } from '../DocInfo';
import { formatDay } from '../formatDay';
import { DocumentActionList } from './DocumentActionList';

/** The action sheet of a document, for every list. */
export function DocumentMenu() {
  const sheet = useRef<BottomSheetHandle>(null);
  const [target, setTarget] = useState<DocumentMenuTarget>();
  const currentUser = useAppSelector(getCurrentUser);
  const appState = useAppStateChange();
  const { bottom } = useSafeAreaInsets();
  const close = () => sheet.current?.close();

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

  const document = target?.selectedDoc;
  return (
    <BottomSheet ref={sheet} maxShare={0.7} accessibilityLabel="Document actions" onClosed={() => setTarget(undefined)}>
      {document && (
        <View style={[styles.content, { paddingBottom: bottom }]}>
          <DocInfo
            thumbnail={document.thumbnail}
            name={getNameWithoutTypeFile(document.name)}
            lastAccess={formatDay(document.lastAccess)}
            listUserStar={document.listUserStar}
            currentUser={currentUser}
          />
          <DocumentActionList selectedDoc={document} closeModal={close} />
        </View>
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ content: { marginBottom: 8 } });
