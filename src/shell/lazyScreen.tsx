import { type ComponentType, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { NavigationService } from '@/state/navigation/navigationService';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

/** Over a slow network it may take long: the way back stays open. Our animated loader would have to be fetched, too. */
const LoadingScreen = () => (
  <View style={styles.page}>
    <TavixHeader enableGoBack={NavigationService.canGoBack()} />
    <ActivityIndicator accessibilityLabel="Loading" size="large" color={Colors.PRIMARY} style={styles.loading} />
  </View>
);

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
    if (failedAttempt < attempt) return <LoadingScreen />;
    return (
      <ErrorContainer
        imgSrc={ImageAssets.INTERNAL_ERROR}
        title="Something went wrong"
        detail="This page could not be loaded. Please check your connection."
        btnPrimaryLabel="Try again"
        onPrimaryPress={() => setAttempt(attempt + 1)}
        btnSecondaryLabel="Back"
        onSecondaryPress={NavigationService.canGoBack() ? NavigationService.goBack : undefined}
      />
    );
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  loading: { flex: 1 },
});
