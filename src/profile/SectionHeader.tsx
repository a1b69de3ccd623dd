/*
 * Draws a title with an optional subtitle on a grey band.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

interface Props {
  title: string;
  /**
   * Accepts elements as well as strings, so that a translation can contain bold parts. An element
   * created inline is new on each render, so `memo` then can't skip the work.
   */
  subTitle?: ReactNode;
  /**
   * Changes nothing but the colours of both texts.
   */
  disabled?: boolean;
}

/** Heading of a group of settings. */
export const SectionHeader = memo(function SectionHeader({ title, subTitle, disabled }: Props) {
  // An empty subtitle is left out altogether, so it adds neither a line nor its top margin.
  return (
    <View style={styles.band}>
      <Text type="body1_medium" color={disabled ? Colors.NEUTRAL_30 : undefined}>
        {title}
      </Text>
      {!!subTitle && (
        <Text type="caption" color={disabled ? Colors.NEUTRAL_30 : Colors.NEUTRAL_60} style={styles.subTitle}>
          {subTitle}
        </Text>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  band: { backgroundColor: Colors.NEUTRAL_10, paddingHorizontal: 24, paddingVertical: 12 },
  subTitle: { marginTop: 4 },
});
