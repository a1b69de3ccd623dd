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
import { ObservableValue, useObservable } from '@/platform/basics/observableValue';
import { addBackHandler } from '@/platform/screen/backKey';
import { trapFocus } from '@/platform/screen/focusTrap';
import { Button } from '../components/Button';
import { ErrorBoundary } from '../components/ErrorBoundary';
import { Text } from '../components/Text';
import { Colors } from '../theme/colors';
import { Shadows } from '../theme/shadows';
import { tapGuard } from './tapGuard';

interface PortalProps {
  children: ReactNode;
  isToast?: boolean;
  /** Keeps the portal below dialogs. */
  isBackground?: boolean;
  /** Handles the Back key. Return true to stop other handlers. A portal with `onBack` also traps the keyboard focus. */
  onBack?: () => boolean;
  /** Replaces `onBack` for the Escape key. */
  onEscape?: () => void;
}

interface PortalEntry extends PortalProps {
  id: string;
  /** True while another screen covers the portal's own. */
  isCovered: boolean;
}

const portals = new ObservableValue<PortalEntry[]>([]);

const stackingOrderOf = ({ isBackground, isToast }: PortalEntry) => Number(!isBackground) + Number(isToast ?? false);

/** Portals keep their position when they re-render. Toasts stay above dialogs that open later. */
function setPortal(layer: PortalEntry) {
  const current = portals.get();
  if (current.some(({ id }) => id === layer.id)) {
    portals.set(current.map((other) => (other.id === layer.id ? layer : other)));
  } else {
    portals.set([...current, layer].sort((a, b) => stackingOrderOf(a) - stackingOrderOf(b)));
  }
}

const removePortal = (id: string) => portals.set(portals.get().filter((layer) => layer.id !== id));

/** Closes menus before a link or notification opens a screen. Dialogs that require an answer stay open. */
export function closePortals() {
  for (const { onBack, onEscape = onBack } of [...portals.get()].reverse()) if (onBack) onEscape?.();
}

/** Always false for dialogs outside the navigator. */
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
 * Renders its children in the `PortalHost`: above all screens, with the newest portal on top. They get the host's React
 * contexts, not the screen's. While another screen covers theirs, they are hidden but keep their state.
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

/** Shown instead of a dialog or panel that threw while rendering. */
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

/** Each blocked tap extends the block, because the user is still tapping the element that has closed. */
function extendTapGuard() {
  tapGuard.block();
  return true;
}

/** Mounted once, after the navigator and inside its container. React Native's `Modal` would cover the toasts. */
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
  // Without `elevation`, elevated views of a screen would be on top on Android.
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', zIndex: 100, elevation: 100 },
  covered: { display: 'none' },
  failed: { margin: 'auto', padding: 24, borderRadius: 8, backgroundColor: Colors.WHITE, ...Shadows.shadow },
  failedText: { marginBottom: 16 },
  shield: { pointerEvents: 'auto' },
});
