/*
 * Builds the root of the app: fonts first, then the providers, then either the navigator or a
 * development page. Start-up work runs when the module loads, before the first render. The nesting
 * order carries meaning, since each provider can use only those around it. Dialogs and the viewer
 * engine sit beside the navigator, so they stay mounted whichever screen is open, but can't use
 * the navigation container's context.
 */
import { ApolloProvider } from '@apollo/client/react';
import { NavigationContainer } from '@react-navigation/native';
import { useFonts } from 'expo-font';
import { Suspense, useEffect } from 'react';
import { KeyboardAvoidingView, StatusBar, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { PersistGate } from 'redux-persist/integration/react';
import '@/services/translations/i18n';
import { useSplashScreen } from '@/gates/useSplashScreen';
import { GlobalProvider } from '@/home/GlobalProvider';
import { DeepLinkProvider } from '@/links/DeepLinkProvider';
import { isAndroid } from '@/platform/platformInfo';
import { RNSentry } from '@/services/errors/crashlog';
import { client } from '@/services/graphql/graphqlClient';
import { PortalHost } from '@/ui/dialogs/PortalHost';
import { Colors } from '@/ui/theme/colors';
import { fontFiles } from '@/ui/theme/fontFiles';
import { AppNavigator } from './AppNavigator';
import { persistor, store } from './appStore';
import { DevelopmentPage } from './developmentPages';
import { dialogs } from './dialogs';
import { Mounted } from './Mounted';
import { setUpOrientation, startUp } from './startUp';
import { UserDialogs } from './UserDialogs';
import { ViewerEngine } from './ViewerEngine';

// Runs on import and not in an effect, so it comes before any component renders.
startUp();

function Development() {
  // `AppNavigator` runs this hook through `appHooks`. It isn't rendered together with a
  // development page, so the hook has to be called here.
  useSplashScreen();
  return (
    <NavigationContainer>
      <Suspense>{DevelopmentPage && <DevelopmentPage />}</Suspense>
      <PortalHost />
    </NavigationContainer>
  );
}

function Root() {
  const [areFontsLoaded, fontError] = useFonts(fontFiles);
  // `void` keeps the promise from being returned to React, which expects a cleanup function or
  // nothing. A failure is ignored, because the app can go on without it.
  useEffect(() => void setUpOrientation().catch(() => {}), []);
  // Waits for the fonts, but not after an error: the app then renders with fallback fonts instead
  // of staying blank.
  if (!areFontsLoaded && !fontError) return null;
  // `PersistGate` holds back everything inside it until the stored state is restored, so the
  // navigator never sees the state from before.
  return (
    <RNSentry.TouchEventBoundary>
      <Provider store={store}>
        <PersistGate persistor={persistor}>
          <ApolloProvider client={client}>
            <GestureHandlerRootView style={styles.page}>
              {/* Android no longer resizes the window for the keyboard. On iOS, screens and dialogs do it. */}
              <KeyboardAvoidingView behavior="padding" enabled={isAndroid} style={styles.page}>
                <SafeAreaProvider>
                  <DeepLinkProvider>
                    <GlobalProvider>
                      <StatusBar translucent backgroundColor={Colors.WHITE} barStyle="dark-content" />
                      {DevelopmentPage ? <Development /> : <AppNavigator />}
                      <UserDialogs />
                      <Mounted components={dialogs} />
                      <ViewerEngine />
                    </GlobalProvider>
                  </DeepLinkProvider>
                </SafeAreaProvider>
              </KeyboardAvoidingView>
            </GestureHandlerRootView>
          </ApolloProvider>
        </PersistGate>
      </Provider>
    </RNSentry.TouchEventBoundary>
  );
}

export const App = RNSentry.wrap(Root);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
