import type { ComponentType } from 'react';
import { ErrorBoundary } from '@/ui/components/ErrorBoundary';

const renderNothing = () => null;

/** Renders a list of components that never changes. An error in one doesn't affect the others. */
export const Mounted = ({ components }: { components: ComponentType[] }) =>
  components.map((Component, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
    <ErrorBoundary key={index} renderFallback={renderNothing}>
      <Component />
    </ErrorBoundary>
  ));

function LifelongHook({ useHook }: { useHook: () => void }) {
  useHook();
  return null;
}

/** Runs each hook in its own component, so that its updates re-render nothing else. */
export const RunningHooks = ({ hooks }: { hooks: (() => void)[] }) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
  hooks.map((useHook, index) => <LifelongHook key={index} useHook={useHook} />);
