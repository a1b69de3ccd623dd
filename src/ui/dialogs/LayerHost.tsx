import { type ReactNode, useId, useLayoutEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';

interface LayerEntry {
  id: string;
  content: ReactNode;
  isToast: boolean;
}

let layers: LayerEntry[] = [];
const listeners = new Set<() => void>();

function change(next: LayerEntry[]) {
  layers = next;
  for (const listener of listeners) listener();
}

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};

/** A layer keeps its place while it is redrawn; toasts stay above the dialogs that open later. */
function drawLayer(layer: LayerEntry) {
  if (layers.some(({ id }) => id === layer.id)) {
    change(layers.map((other) => (other.id === layer.id ? layer : other)));
  } else {
    const dialogs = layers.filter(({ isToast }) => !isToast);
    const toasts = layers.filter(({ isToast }) => isToast);
    change(layer.isToast ? [...layers, layer] : [...dialogs, layer, ...toasts]);
  }
}

const dropLayer = (id: string) => change(layers.filter((layer) => layer.id !== id));

/**
 * Draws its children in the layer host instead of in place: above all screens, the layer opened last on top.
 * They get the host's React contexts, not the screen's.
 */
export function Layer({ children, isToast = false }: { children: ReactNode; isToast?: boolean }) {
  const id = useId();
  useLayoutEffect(() => drawLayer({ id, content: children, isToast }), [id, children, isToast]);
  useLayoutEffect(() => () => dropLayer(id), [id]);
  return null;
}

/** Mounted once, after the navigator and inside its container. Platform modals would cover the toasts. */
export function LayerHost() {
  const drawn = useSyncExternalStore(subscribe, () => layers);
  return drawn.map(({ id, content }) => (
    <View key={id} style={styles.layer}>
      {content}
    </View>
  ));
}

const styles = StyleSheet.create({
  // The elevation keeps Android from drawing a raised view of a screen above the layer.
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none', zIndex: 100, elevation: 100 },
});
