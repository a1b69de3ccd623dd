/*
 * Shows a row of format buttons that are driven by the editor's events. A press only sends a
 * command; the button changes its look when the page answers with a format change. With bold
 * active, for example, pressing Bold sends false and pressing Italic sends true, because a format
 * that is missing counts as off.
 */
import { type RefObject, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { keepFocus } from '@/platform/screen/keepFocus';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Icon } from '@/ui/icons/Icon';
import type { IconNameValue } from '@/ui/icons/iconGlyphMap';
import { Colors } from '@/ui/theme/colors';
import type { TextFormats } from './editorMessages';
import type { Editor } from './QuillEditor';

/**
 * The names are Quill's format names: they are sent with the command and looked up in the reported
 * formats. The page has to register each of them.
 */
const tools = [
  { name: 'bold', label: 'Bold', icon: 'bold-rich-text' },
  { name: 'italic', label: 'Italic', icon: 'italic-rich-text' },
  { name: 'underline', label: 'Underline', icon: 'underline-rich-text' },
] as const;

interface ToggleProps {
  label: string;
  icon: IconNameValue;
  isOn: boolean;
  onPress: () => void;
}

const ToggleIconButton = ({ label, icon, isOn, onPress }: ToggleProps) => (
  <ScaleTouchable
    accessibilityLabel={label}
    aria-pressed={isOn}
    onPress={onPress}
    activeOpacity={1}
    style={[styles.toggle, isOn && styles.on]}
  >
    <Icon name={icon} color={isOn ? Colors.SECONDARY_100 : Colors.NEUTRAL_60} />
  </ScaleTouchable>
);

/** Toggles text formats, and shows which ones are active at the cursor. */
export function QuillToolbar({ editor }: { editor: RefObject<Editor | null> }) {
  const [formats, setFormats] = useState<TextFormats>({});
  // The ref is read once, when the effect runs, so the editor has to be mounted by then; filling
  // the ref later doesn't cause a subscription. The function that `on` returns ends the
  // subscription on unmount.
  useEffect(() => editor.current?.on('format-change', (change) => setFormats(change.formats)), [editor]);

  return (
    <View {...keepFocus} accessibilityRole="toolbar" style={styles.toolbar}>
      {tools.map(({ name, label, icon }) => (
        <ToggleIconButton
          key={name}
          label={label}
          icon={icon}
          isOn={formats[name] === true}
          onPress={() => void editor.current?.call('format', name, formats[name] !== true)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  toolbar: { flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'center', paddingHorizontal: 8 },
  toggle: { width: 40, height: 40, marginLeft: 8, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  on: { backgroundColor: Colors.SECONDARY_20 },
});
