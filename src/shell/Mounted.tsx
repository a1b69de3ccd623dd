import type { ComponentType } from 'react';
import { ErrorBoundary } from '@/ui/components/ErrorBoundary';

const renderNothing = () => null;

/** Draws a list of components that stays the same for the life of the app. */
export const Mounted = ({ components }: { components: ComponentType[] }) =>
  components.map((Component, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
    <ErrorBoundary key={place} renderFallback={renderNothing}>
      <Component />
    </ErrorBoundary>
  ));

function LifelongHook({ useHook }: { useHook: () => void }) {
  useHook();
  return null;
}

/** Each hook in a component of its own: what changes for one redraws nothing else. */
export const RunningHooks = ({ hooks }: { hooks: (() => void)[] }) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
  hooks.map((useHook, place) => <LifelongHook key={place} useHook={useHook} />);
