/*
 * Lays out the page that copying and moving share: a header, an optional form, the destination
 * list and the buttons. The caller creates the control object and passes it in, and both the
 * header and the list work from it. The level in that object decides the title and the left icon.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { Button } from '@/ui/components/Button';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { DestinationList } from './DestinationList';
import { ModeMoveAndMakeACopyDoc } from './destinations';
import type { useControlMoveAndMakeACopy } from './useControlMoveAndMakeACopy';

interface DestinationPageProps {
  control: ReturnType<typeof useControlMoveAndMakeACopy>;
  isMove: boolean;
  /** Title of the first level. */
  title: string;
  personalTitle: string;
  headerRight?: ReactNode;
  /** Shown between the header and the list. */
  form?: ReactNode;
  heading: ReactNode;
  /**
   * The confirming button. The page adds Cancel below it.
   */
  button: ReactNode;
  /**
   * Rendered after everything else on the page, which suits loading overlays.
   */
  children?: ReactNode;
}

/** Page for choosing a destination. Its title depends on the level. */
export function DestinationPage({
  control,
  isMove,
  title,
  personalTitle,
  headerRight,
  form,
  heading,
  button,
  children,
}: DestinationPageProps) {
  // The left icon calls the control's back handler, whereas Cancel calls goBack directly, whatever
  // the level.
  const { level, handlePressBack } = control;
  const goBack = useGoBack();
  const { bottom } = useSafeAreaInsets();
  // The personal level has a record too, but shows the caller's wording instead of the record's
  // name. The first level has no record, so this is undefined there and the header uses the title
  // property.
  const levelTitle = level.mode === ModeMoveAndMakeACopyDoc.PERSONAL ? personalTitle : level.record?.name;
  return (
    <View style={styles.page}>
      <TavixHeader
        title={levelTitle ?? title}
        iconLeft={level.record ? 'basic-chevron-left' : 'basic-close'}
        onPressIconLeft={handlePressBack}
        right={headerRight}
      />
      {form}
      <DestinationList control={control} isMove={isMove} heading={heading} />
      <View style={[styles.buttons, { marginBottom: bottom + 16 }]}>
        {button}
        <Button type="secondary" label="Cancel" onPress={goBack} />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  buttons: { gap: 12, paddingHorizontal: 24, paddingTop: 12 },
});
