import { NavigationContext } from '@react-navigation/native';
import {
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { addBackHandler } from '@/platform/backKey';
import { trapFocus } from '@/platform/focusTrap';
import { ObservableValue, useObservable } from '@/platform/observableValue';
import { Button } from '../components/Button';
import { ErrorBoundary } from '../components/ErrorBoundary';
import { Text } from '../components/Text';
import { Colors } from '../theme/colors';
import { Shadows } from '../theme/shadows';
import { tapGuard } from './tapGuard';

interface PortalProps {
  children: ReactNode;
  isToast?: boolean;
  /** Stays below whatever asks something. */
  isBackground?: boolean;
  /** Answers the Back key, true when it has used it up. A layer with it also holds the keyboard focus. */
  onBack?: () => boolean;
  /** In place of `onBack` for the Escape key. */
  onEscape?: () => void;
}

interface PortalEntry extends PortalProps {
  id: string;
  /** Its screen lies beneath another one. */
  isCovered: boolean;
}

const portals = new ObservableValue<PortalEntry[]>([]);

const stackingOrderOf = ({ isBackground, isToast }: PortalEntry) => Number(!isBackground) + Number(isToast ?? false);

/** A layer keeps its place while it is redrawn; toasts stay above the dialogs that open later. */
function setPortal(layer: PortalEntry) {
  const current = portals.get();
  if (current.some(({ id }) => id === layer.id)) {
    portals.set(current.map((other) => (other.id === layer.id ? layer : other)));
  } else {
    portals.set([...current, layer].sort((a, b) => stackingOrderOf(a) - stackingOrderOf(b)));
  }
}

const removePortal = (id: string) => portals.set(portals.get().filter((layer) => layer.id !== id));

/** For what leads away from outside: a menu left open would lie above another document. What insists on an answer stays. */
export function closePortals() {
  for (const { onBack, onEscape = onBack } of [...portals.get()].reverse()) if (onBack) onEscape?.();
}

/** Never for dialogs that belong to no screen. */
function useIsCovered() {
  const navigation = useContext(NavigationContext);
  const listen = useCallback(
    (listener: () => void) => {
      const stops = [navigation?.addListener('focus', listener), navigation?.addListener('blur', listener)];
      return () => {
        for (const stop of stops) stop?.();
      };
    },
    [navigation],
  );
  return useSyncExternalStore(listen, () => navigation?.isFocused() === false);
}

/**
 * Draws its children in the layer host instead of in place: above all screens, the layer opened last on top.
 * They get the host's React contexts, not the screen's. While another screen covers theirs they are hidden, with all that
 * was entered.
 */
export function Portal({ children, isToast, isBackground, onBack, onEscape }: PortalProps) {
  const id = useId();
  const isCovered = useIsCovered();
  useLayoutEffect(
    () => setPortal({ id, children, isToast, isBackground, onBack, onEscape, isCovered }),
    [id, isCovered, children, isToast, isBackground, onBack, onEscape],
  );
  useLayoutEffect(() => () => removePortal(id), [id]);
  return null;
}

/** In place of a dialog or panel that threw while rendering. */
const FailedPortal = ({ onClose }: { onClose: () => void }) => (
  <View role="alert" style={styles.failed}>
    <Text center style={styles.failedText}>
      Something went wrong
    </Text>
    <Button type="secondary" label="Close" onPress={onClose} />
  </View>
);

function PortalView({ children, isCovered, onBack, onEscape = onBack }: Omit<PortalEntry, 'id'>) {
  const view = useRef<View>(null);
  const handlesKeys = !!onBack && !isCovered;
  const pressBack = useEffectEvent(() => onBack?.() ?? false);

  const pressEscape = useEffectEvent(() => onEscape?.());

  useEffect(() => {
    if (!handlesKeys || !view.current) return;
    const removeBackHandler = addBackHandler(() => pressBack());
    const releaseFocus = trapFocus(view.current, () => pressEscape());
    return () => {
      removeBackHandler();
      releaseFocus();
    };
  }, [handlesKeys]);

  return (
    <View ref={view} style={[styles.layer, isCovered && styles.covered]}>
      <ErrorBoundary renderFallback={() => handlesKeys && <FailedPortal onClose={() => pressEscape()} />}>
        {children}
      </ErrorBoundary>
    </View>
  );
}

/** Each tap that was held holds the next: somebody who goes on tapping still means what has closed. */
function extendTapGuard() {
  tapGuard.block();
  return true;
}

/** Mounted once, after the navigator and inside its container. Platform modals would cover the toasts. */
export function PortalHost() {
  const current = useObservable(portals);
  const areTapsBlocked = useObservable(tapGuard.isBlocking);
  return (
    <>
      {current.map(({ id, ...layer }) => (
        <PortalView key={id} {...layer} />
      ))}
      {areTapsBlocked && (
        <View testID="heldTaps" onStartShouldSetResponder={extendTapGuard} style={[styles.layer, styles.shield]} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  // The elevation keeps Android from drawing a raised view of a screen above the layer.
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', zIndex: 100, elevation: 100 },
  covered: { display: 'none' },
  failed: { margin: 'auto', padding: 24, borderRadius: 8, backgroundColor: Colors.WHITE, ...Shadows.shadow },
  failedText: { marginBottom: 16 },
  shield: { pointerEvents: 'auto' },
});
