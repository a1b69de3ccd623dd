import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

/** A list that has just been chosen starts to load within this time. */
const PATIENCE = 300;

/** In place of a list whose first page was refused. */
export function FailedDocumentList({ onRetry }: { onRetry: () => void }) {
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasFailed(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);

  if (!hasFailed) return null;
  return (
    <View style={styles.block}>
      <Image source={ImageAssets.INTERNAL_ERROR} resizeMode="contain" style={styles.picture} />
      <Text center gray>
        Something went wrong. Please try again!
      </Text>
      <Button type="secondary" label="Try again" onPress={onRetry} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 48 },
  picture: { width: 180, height: 165, marginBottom: 16 },
  button: { marginTop: 24, paddingHorizontal: 24 },
});
