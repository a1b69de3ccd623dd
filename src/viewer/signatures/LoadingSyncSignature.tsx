/*
 * Shows a modal with a progress ring while signatures are passed to the viewer. It only reads
 * visibility and percentage from the store, where the signature tool writes them. At 100 percent
 * it hides itself after a delay, so the tool doesn't have to do so after a successful load.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { getLoadingSyncSignatureState } from '@/state/authentication/authenticationSelectors';
import { resetLoadingSyncSignature, setLoadingSyncSignature } from '@/state/authentication/authenticationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Modal } from '@/ui/components/Modal';
import { ProgressRing } from '@/ui/components/ProgressRing';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

const SHOWN_WHEN_DONE_MS = 1000;

/** Progress of loading the user's signatures. Resets it on unmount, since a closed viewer reports nothing more. */
export function LoadingSyncSignature() {
  const dispatch = useAppDispatch();
  // Without a percentage in the store, the ring stands at 0 and the timer for hiding isn't
  // started.
  const { isVisible, percent = 0 } = useAppSelector(getLoadingSyncSignatureState);

  useEffect(() => {
    if (percent < 100) return;
    const timer = setTimeout(() => dispatch(setLoadingSyncSignature({ isVisible: false })), SHOWN_WHEN_DONE_MS);
    // Cancels the hiding if the percentage changes or the component unmounts within that second.
    return () => clearTimeout(timer);
  }, [percent, dispatch]);

  // The effect itself does nothing; the function it returns runs on unmount. `void` drops the
  // result of `dispatch`, as a cleanup should return nothing.
  useEffect(() => () => void dispatch(resetLoadingSyncSignature()), [dispatch]);

  return (
    <Modal isVisible={isVisible} fullscreen accessibilityLabel="Syncing signatures">
      <View style={styles.card} accessibilityRole="progressbar" accessibilityValue={{ now: percent, min: 0, max: 100 }}>
        <ProgressRing percent={percent} size={64} stroke={4} symbolSize={28} />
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
});
