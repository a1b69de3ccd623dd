/*
 * Bottom sheet that asks where a copy should go. The selection lives in an observable owned by the
 * caller, and the radio buttons write to it directly. Choose closes the sheet through closeAnd and
 * reports the selected option, after which the caller carries on.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type ObservableValue, useObservable } from '@/platform/basics/observableValue';
import { DocService } from '@/state/document/documentEnums';
import { BottomSheet } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { RadioButtonList } from '@/ui/components/RadioButtonList';
import { Text } from '@/ui/components/Text';
import { useChoiceSheet } from '@/ui/components/useChoiceSheet';
import { Colors } from '@/ui/theme/colors';

export const MakeACopyOption = { Tavix: 'roruvOZA', GoogleDrive: 'googleDrive', Dropbox: 'dropbox' } as const;
/**
 * Shares its name with the constant above, so one import serves as both. As a type, it is the
 * union of the three values.
 */
export type MakeACopyOption = (typeof MakeACopyOption)[keyof typeof MakeACopyOption];

interface ModalSelectMakeACopyProps {
  /** Storage of the original. A file in one cloud drive can't be copied to the other. */
  service?: string | null;
  /** The selected option. The caller keeps it for the next time. */
  target: ObservableValue<MakeACopyOption>;
  /**
   * Handed to closeAnd rather than called by the button itself, so that closing the sheet and
   * reporting the choice stay tied together.
   */
  onChosen: (target: MakeACopyOption) => void;
  onClosed: () => void;
}

export function ModalSelectMakeACopy({ service, target, onChosen, onClosed }: ModalSelectMakeACopyProps) {
  // Each tap on a radio button is stored at once, so the choice is kept even if the sheet is
  // closed without pressing Choose. The setter is passed on as a bare function and must therefore
  // work without its object.
  const selected = useObservable(target);
  const { bottom } = useSafeAreaInsets();
  const { sheet, closeAnd } = useChoiceSheet(onClosed);

  // A document from Dropbox disables Google Drive, and one from Google disables Dropbox. For any
  // other service, or none, all three options are available.
  const options = [
    { value: MakeACopyOption.Tavix, label: 'Tavix PDF' },
    { value: MakeACopyOption.GoogleDrive, label: 'Google Drive', disabled: service === DocService.DROPBOX },
    { value: MakeACopyOption.Dropbox, label: 'Dropbox', disabled: service === DocService.GOOGLE },
  ];
  return (
    <BottomSheet {...sheet} accessibilityLabel="Make a copy">
      <View style={{ paddingBottom: bottom + 16 }}>
        <Text type="body2_medium" center accessibilityRole="header" style={styles.title}>
          Make a copy
        </Text>
        <View style={styles.content}>
          <Text>Choose a location to copy your document to</Text>
          <RadioButtonList options={options} value={selected} onChangeValue={target.set} line />
          <Button label="Choose" onPress={() => closeAnd(() => onChosen(selected))} />
        </View>
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  title: { paddingBottom: 16, borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20 },
  content: { gap: 16, paddingHorizontal: 24, paddingTop: 16 },
});
