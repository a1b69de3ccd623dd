import { type ComponentType, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { NavigationService } from '@/state/navigation/navigationService';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';

/** Has a back button, because loading can take long. Our own loading animation would have to be loaded, too. */
const LoadingScreen = () => (
  <View style={styles.page}>
    <TavixHeader enableGoBack={NavigationService.canGoBack()} />
    <ActivityIndicator accessibilityLabel="Loading" size="large" color={Colors.PRIMARY} style={styles.loading} />
  </View>
);

const loads = new Set<() => Promise<unknown>>();

/** Preloads all lazy screens, so that they open at once. */
export const prepareScreens = () => Promise.allSettled([...loads].map((load) => load()));

/** Returns a screen whose code browsers load separately. On phones, it is part of the app. */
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
    const goBack = useGoBack();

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
        onSecondaryPress={NavigationService.canGoBack() ? goBack : undefined}
      />
    );
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  loading: { flex: 1 },
});
