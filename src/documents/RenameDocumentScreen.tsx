import { useEffect, useRef } from 'react';
import { KeyboardAvoidingView, type TextInput as PlatformInput, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isAndroid, isIOS } from '@/platform/platformFacts';
import { NavigationService } from '@/state/navigation/navigationService';
import { Button } from '@/ui/components/Button';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { TextInput } from '@/ui/components/TextInput';
import { Colors } from '@/ui/theme/colors';
import { type RenameDocumentParams, useRenameDocument } from './useRenameDocument';

/** Until the screen has slid in: the keyboard would not come up before. */
const FOCUS_DELAY = 700;

export function RenameDocument({ route }: { route: { params: RenameDocumentParams } }) {
  const { name, fault, change, save, canSave, forgetFault } = useRenameDocument(route.params, NavigationService.goBack);
  const field = useRef<PlatformInput>(null);
  const { bottom } = useSafeAreaInsets();

  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View style={styles.page}>
      <TavixHeader title="Rename Document" />
      <KeyboardAvoidingView
        behavior={isIOS ? 'padding' : undefined}
        style={[styles.body, { paddingBottom: bottom + 24 }]}
      >
        <TextInput
          ref={field}
          placeholder="Document name"
          value={name}
          onChangeText={change}
          onFocus={forgetFault}
          onSubmitEditing={() => canSave && save()}
          errorText={fault}
          clearIcon
          autoFocus={isAndroid}
        />
        <Button label="Save" disabled={!canSave} onPress={save} />
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { flex: 1, justifyContent: 'space-between', paddingHorizontal: 24, paddingTop: 16 },
});
