import { useEffect } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { getLoadingSyncSignatureState } from '@/state/authentication/authenticationSelectors';
import { resetLoadingSyncSignature, setLoadingSyncSignature } from '@/state/authentication/authenticationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

const SIZE = 64;
const STROKE = 4;
const RADIUS = (SIZE - STROKE) / 2;
const LENGTH = 2 * Math.PI * RADIUS;
const SHOWN_WHEN_DONE_MS = 1000;

function ProgressRing({ percent }: { percent: number }) {
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: RADIUS, strokeWidth: STROKE, fill: 'none' };
  return (
    <View style={styles.ring}>
      <View style={styles.circles}>
        <Svg width={SIZE} height={SIZE}>
          <Circle {...circle} stroke={Colors.NEUTRAL_10} />
          <Circle
            {...circle}
            stroke={Colors.PRIMARY}
            strokeLinecap="round"
            strokeDasharray={[LENGTH, LENGTH]}
            strokeDashoffset={LENGTH * (1 - percent / 100)}
            transform={`rotate(-90 ${SIZE / 2} ${SIZE / 2})`}
          />
        </Svg>
      </View>
      <Image source={ImageAssets.TAVIX_SYMBOL} style={styles.symbol} resizeMode="contain" />
    </View>
  );
}

/** How far the viewer is with fetching the user's signatures. Nothing else ends it once the viewer is gone. */
export function LoadingSyncSignature() {
  const dispatch = useAppDispatch();
  const { isVisible, percent = 0 } = useAppSelector(getLoadingSyncSignatureState);

  useEffect(() => {
    if (percent < 100) return;
    const timer = setTimeout(() => dispatch(setLoadingSyncSignature({ isVisible: false })), SHOWN_WHEN_DONE_MS);
    return () => clearTimeout(timer);
  }, [percent, dispatch]);

  useEffect(() => () => void dispatch(resetLoadingSyncSignature()), [dispatch]);

  return (
    <Modal isVisible={isVisible} fullscreen accessibilityLabel="Syncing signatures">
      <View style={styles.card} accessibilityRole="progressbar" accessibilityValue={{ now: percent, min: 0, max: 100 }}>
        <ProgressRing percent={percent} />
        <Text type="caption">Syncing signatures...</Text>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  card: {
    alignSelf: 'center',
    alignItems: 'center',
    gap: 16,
    padding: 24,
    borderRadius: 8,
    backgroundColor: Colors.WHITE,
  },
  ring: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  circles: { position: 'absolute' },
  symbol: { width: 28, height: 28 },
});
