import { type ComponentType, useEffect, useState } from 'react';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';

const loads = new Set<() => Promise<unknown>>();

/** Fetches the screens that the start has left out, so that they open at once later on. */
export const prepareScreens = () => Promise.allSettled([...loads].map((load) => load()));

/** A screen whose code the browser fetches apart from what the first screen needs. Phones have it all in the app. */
export function lazyScreen<Props extends object>(fetchScreen: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined;
  const load = async () => {
    loaded ??= await fetchScreen();
    return loaded;
  };
  loads.add(load);

  // biome-ignore lint/correctness/noComponentHookFactories: made once for each route, when the app starts
  return function LazyScreen(props: Props) {
    const [Screen, setScreen] = useState(() => loaded);
    const [attempt, setAttempt] = useState(1);
    const [failedAttempt, setFailedAttempt] = useState(0);

    useEffect(() => {
      load().then(
        (screen) => setScreen(() => screen),
        () => setFailedAttempt(attempt),
      );
    }, [attempt]);

    if (Screen) return <Screen {...props} />;
    if (failedAttempt < attempt) return null;
    return (
      <ErrorContainer
        imgSrc={ImageAssets.INTERNAL_ERROR}
        title="Something went wrong"
        detail="This page could not be loaded. Please check your connection."
        btnPrimaryLabel="Try again"
        onPrimaryPress={() => setAttempt(attempt + 1)}
      />
    );
  };
}
