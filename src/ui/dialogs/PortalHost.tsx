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
import { tapGuard } from './tapGuard';

interface LayerProps {
  children: ReactNode;
  isToast?: boolean;
  /** Stays below whatever asks something. */
  isBackground?: boolean;
  /** Answers the Back key, true when it has used it up. A layer with it also holds the keyboard focus. */
  onBack?: () => boolean;
  /** In place of `onBack` for the Escape key. */
  onEscape?: () => void;
}

interface LayerEntry extends LayerProps {
  id: string;
  /** Its screen lies beneath another one. */
  isCovered: boolean;
}

const layers = new ObservableValue<LayerEntry[]>([]);

const levelOf = ({ isBackground, isToast }: LayerEntry) => Number(!isBackground) + Number(isToast ?? false);

/** A layer keeps its place while it is redrawn; toasts stay above the dialogs that open later. */
function drawLayer(layer: LayerEntry) {
  const drawn = layers.get();
  if (drawn.some(({ id }) => id === layer.id)) {
    layers.set(drawn.map((other) => (other.id === layer.id ? layer : other)));
  } else {
    layers.set([...drawn, layer].sort((a, b) => levelOf(a) - levelOf(b)));
  }
}

const dropLayer = (id: string) => layers.set(layers.get().filter((layer) => layer.id !== id));

/** For what leads away from outside: a menu left open would lie above another document. What insists on an answer stays. */
export function closePortals() {
  for (const { onBack, onEscape = onBack } of [...layers.get()].reverse()) if (onBack) onEscape?.();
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
export function Portal({ children, isToast, isBackground, onBack, onEscape }: LayerProps) {
  const id = useId();
  const isCovered = useIsCovered();
  useLayoutEffect(
    () => drawLayer({ id, children, isToast, isBackground, onBack, onEscape, isCovered }),
    [id, isCovered, children, isToast, isBackground, onBack, onEscape],
  );
  useLayoutEffect(() => () => dropLayer(id), [id]);
  return null;
}

function DrawnLayer({ children, isCovered, onBack, onEscape = onBack }: Omit<LayerEntry, 'id'>) {
  const view = useRef<View>(null);
  const holdsKeys = !!onBack && !isCovered;
  const pressBack = useEffectEvent(() => onBack?.() ?? false);

  const pressEscape = useEffectEvent(() => onEscape?.());

  useEffect(() => {
    if (!holdsKeys || !view.current) return;
    const dropHandler = addBackHandler(() => pressBack());
    const releaseFocus = trapFocus(view.current, () => pressEscape());
    return () => {
      dropHandler();
      releaseFocus();
    };
  }, [holdsKeys]);

  return (
    <View ref={view} style={[styles.layer, isCovered && styles.covered]}>
      {children}
    </View>
  );
}

/** Each tap that was held holds the next: somebody who goes on tapping still means what has closed. */
function holdTheNext() {
  tapGuard.hold();
  return true;
}

/** Mounted once, after the navigator and inside its container. Platform modals would cover the toasts. */
export function PortalHost() {
  const drawn = useObservable(layers);
  const areTapsHeld = useObservable(tapGuard.areHeld);
  return (
    <>
      {drawn.map(({ id, ...layer }) => (
        <DrawnLayer key={id} {...layer} />
      ))}
      {areTapsHeld && (
        <View testID="heldTaps" onStartShouldSetResponder={holdTheNext} style={[styles.layer, styles.shield]} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  // The elevation keeps Android from drawing a raised view of a screen above the layer.
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', zIndex: 100, elevation: 100 },
  covered: { display: 'none' },
  shield: { pointerEvents: 'auto' },
});
