/*
 * Shows upload progress as a bar, as text and as a value for screen readers, with bar and value
 * both derived from one fraction.
 */
import { StyleSheet, View } from 'react-native';
import { convertSize } from '@/services/texts/fileNames';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import type { UploadProgress } from './uploadQueue';

export function UploadingProgressBar({ loaded, total }: UploadProgress) {
  // Avoids dividing by a total of 0, and draws an empty bar if `loaded` exceeds `total`. For 3 of
  // 8 the fraction is 0.375: the bar fills 37.5%, and screen readers get 38.
  const fraction = total > 0 && loaded <= total ? loaded / total : 0;
  return (
    <View
      accessibilityRole="progressbar"
      accessibilityValue={{ min: 0, max: 100, now: Math.round(fraction * 100) }}
      aria-valuenow={Math.round(fraction * 100)}
    >
      <View style={styles.bar}>
        <View style={[styles.filled, { width: `${fraction * 100}%` }]} />
      </View>
      <Text type="caption_normal" gray>{`${convertSize(loaded)} of ${convertSize(total)}`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { height: 4, marginTop: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: Colors.NEUTRAL_20 },
  filled: { height: 4, borderRadius: 2, backgroundColor: Colors.PRIMARY },
});
