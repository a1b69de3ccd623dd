import { memo, type RefObject, useEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Colors } from '@/ui/theme/colors';
import { type Editor, QuillEditor, type QuillEditorProps } from './QuillEditor';
import { QuillToolbar } from './QuillToolbar';

interface InputRichTextProps extends Pick<QuillEditorProps, 'value' | 'onHtmlChange' | 'onMentionChange'> {
  /** Set to the editor, so that the caller can read or change its text. */
  editor: RefObject<Editor | null>;
  /** Highlights the border. */
  isShowTextInput?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Waits until the dialog or panel has opened. The keyboard would disturb the animation. */
const FOCUS_DELAY_MS = 600;

export const InputRichText = memo(function InputRichText({
  editor,
  isShowTextInput,
  style,
  ...text
}: InputRichTextProps) {
  useEffect(() => {
    const timer = setTimeout(() => void editor.current?.call('focus'), FOCUS_DELAY_MS);
    // The user was faster. Focusing the editor again would swallow what is being typed.
    const stopListening = editor.current?.on('focus', () => clearTimeout(timer));
    return () => {
      clearTimeout(timer);
      stopListening?.();
    };
  }, [editor]);

  return (
    <View style={[styles.box, isShowTextInput && styles.active, style]}>
      <View style={styles.text}>
        <QuillEditor {...text} ref={editor} placeholder="Comment or add others with @" />
      </View>
      <View style={styles.divider} />
      <QuillToolbar editor={editor} />
    </View>
  );
});

const styles = StyleSheet.create({
  box: {
    height: isTablet() ? 170 : 130,
    flexShrink: 1,
    padding: 8,
    paddingTop: 16,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.NEUTRAL_40,
    backgroundColor: Colors.WHITE,
  },
  active: { borderColor: Colors.SECONDARY_50 },
  text: { flex: 1 },
  divider: { height: 1, margin: 8, backgroundColor: Colors.NEUTRAL_30 },
});
