/*
 * Draws the dialog that creates a folder or edits an existing one. Name, colour, fault and
 * visibility live in a hook, which also decides whether saving is possible; the dialog just shows
 * them and passes input back. The colour swatches measure their own container, because their size
 * and gaps depend on its width.
 */
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { Button } from '@/ui/components/Button';
import { CheckBox } from '@/ui/components/CheckBox';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';
import { FOLDER_COLORS } from './folderColors';
import { useCreateFolder } from './useCreateFolder';

/**
 * Read once when the module loads, and used for both the sizes and the line breaks, which have to
 * agree.
 */
const swatchesPerLine = isTablet() ? 7 : 5;

/** Computes gaps so that each row of swatches is as wide as the name field. */
function measureSwatches(width: number) {
  // On a phone, a width of 295 allows (295 - 32) / 5 = 52.6, capped at 44, and the gap becomes
  // (295 - 220) / 4 - 0.5 = 18.25. A width of 220 gives a side of 37.6 and a gap of 7.5.
  const side = isTablet() ? (width * 13) / 118 : Math.min(44, (width - 8 * (swatchesPerLine - 1)) / swatchesPerLine);
  // The 0.5 taken off each gap keeps a row slightly narrower than its container. Without it,
  // rounding could push the last swatch onto the next line.
  return { side, gap: (width - side * swatchesPerLine) / (swatchesPerLine - 1) - 0.5 };
}

interface SwatchesProps {
  /**
   * Compared with === to the listed colours, so a value outside the list, or in another letter
   * case, leaves no swatch checked.
   */
  chosen: string;
  onChoose: (color: string) => void;
}

function Swatches({ chosen, onChoose }: SwatchesProps) {
  // Zero until the first layout, and no swatch is drawn before that: on a phone, the formula would
  // give a side of -32 / 5 = -6.4.
  const [width, setWidth] = useState(0);
  const { side, gap } = measureSwatches(width);
  return (
    <View
      accessibilityRole="radiogroup"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.swatches}
    >
      {width > 0 &&
        FOLDER_COLORS.map(({ color, name }, index) => (
          <ScaleTouchable
            key={color}
            accessibilityRole="radio"
            aria-checked={color === chosen}
            accessibilityLabel={name}
            onPress={() => onChoose(color)}
            style={[
              styles.swatch,
              { width: side, height: side, backgroundColor: color, marginLeft: index % swatchesPerLine ? gap : 0 },
            ]}
          >
            {color === chosen && <Icon name="basic-check-color" color={Colors.WHITE} />}
          </ScaleTouchable>
        ))}
    </View>
  );
}

/** Creates or edits a folder. A tap outside only closes the keyboard, not the dialog. */
export function ModalCreateFolder() {
  // canSave guards both ways of saving: it disables the button and is checked again for the
  // keyboard's submit key, which the button's state does not cover.
  const form = useCreateFolder();
  const title = form.isEditing ? 'Edit Folder' : 'Create Folder';
  return (
    <Modal
      isVisible={form.isVisible}
      fullscreen
      accessibilityLabel={title}
      onBackdropPress={Keyboard.dismiss}
      onEscape={form.close}
    >
      <ContainerModal>
        <Text type="body1_semiBold" center accessibilityRole="header">
          {title}
        </Text>
        <TextInput
          placeholder="Folder name"
          value={form.name}
          onChangeText={form.changeName}
          onFocus={form.forgetFault}
          errorText={form.fault}
          clearIcon
          onSubmitEditing={() => form.canSave && form.save()}
          style={styles.name}
        />
        <Text type="body2_medium">Color</Text>
        <Swatches chosen={form.color} onChoose={form.chooseColor} />
        {form.question && (
          <CheckBox
            value={form.isNotify}
            onChange={form.setIsNotify}
            label={form.question}
            labelProps={{ style: styles.question }}
            style={styles.notify}
          />
        )}
        <View style={styles.divider} />
        <Button label={form.isEditing ? 'Edit' : 'Create'} disabled={!form.canSave} onPress={form.save} />
        <Button type="secondary" label="Cancel" onPress={form.close} style={styles.cancel} />
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  name: { marginTop: 24, marginBottom: 16 },
  swatches: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 12, marginTop: 12 },
  swatch: { borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  notify: { marginTop: 20 },
  question: { marginLeft: 0 },
  divider: { height: 1, marginVertical: 24, backgroundColor: Colors.NEUTRAL_20 },
  cancel: { marginTop: 16 },
});
