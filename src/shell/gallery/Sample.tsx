/*
 * Puts a small grey caption above any component, with even spacing, so that gallery sections can
 * label their variants alike.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/ui/components/Text';

export const Sample = ({ name, children }: { name: string; children: ReactNode }) => (
  <View style={styles.sample}>
    <Text type="caption" gray style={styles.name}>
      {name}
    </Text>
    {children}
  </View>
);

const styles = StyleSheet.create({ sample: { marginBottom: 24 }, name: { marginBottom: 8 } });
