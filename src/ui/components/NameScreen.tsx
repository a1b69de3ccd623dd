/*
 * Shows a header, one text field and a save button, and focuses the field by itself after the
 * screen has opened. It keeps no text of its own: each change goes to `change`, and the caller
 * passes the new `name` back, together with `canSave` and a possible `fault`.
 */
import { useEffect, useRef } from 'react';
import { KeyboardAvoidingView, type TextInput as PlatformInput, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isAndroid, isIOS } from '@/platform/platformInfo';
import { Colors } from '../theme/colors';
import { Button } from './Button';
import { TavixHeader } from './TavixHeader';
import { TextInput, type TextInputProps } from './TextInput';

/** The keyboard only opens after the screen transition. */
const FOCUS_DELAY = 700;

interface Props {
  title: string;
  saveLabel?: string;
  name: string;
  fault?: string;
  /**
   * If false, it disables the button and also keeps the keyboard's submit key from saving, which
   * doesn't go through the button.
   */
  canSave: boolean;
  change: (name: string) => void;
  save: () => void;
  forgetFault: () => void;
  /**
   * Spread last, so it overrides props of the same name that are set here, such as `onFocus` or
   * `autoFocus`.
   */
  fieldProps: TextInputProps;
}

/** Screen with a single text field, to rename something. */
export function NameScreen({
  title,
  saveLabel = 'Save',
  name,
  fault,
  canSave,
  change,
  save,
  forgetFault,
  fieldProps,
}: Props) {
  const field = useRef<PlatformInput>(null);
  const { bottom } = useSafeAreaInsets();

  // Runs once after mounting. The cleanup stops the timer if the user leaves within 700 ms.
  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View style={styles.page}>
      <TavixHeader title={title} />
      <KeyboardAvoidingView
        behavior={isIOS ? 'padding' : undefined}
        style={[styles.body, { paddingBottom: bottom + 24 }]}
      >
        <TextInput
          ref={field}
          value={name}
          onChangeText={change}
          onFocus={forgetFault}
          onSubmitEditing={() => canSave && save()}
          errorText={fault}
          autoFocus={isAndroid}
          {...fieldProps}
        />
        <Button label={saveLabel} disabled={!canSave} onPress={save} />
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { flex: 1, justifyContent: 'space-between', paddingHorizontal: 24, paddingTop: 16 },
});
