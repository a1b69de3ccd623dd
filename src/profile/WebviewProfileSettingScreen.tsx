/*
 * Requests a temporary URL, shows that page in a web view and acts on the messages it sends. A
 * message can lead back, sign the user out or show that the account is deactivated. The spinner
 * covers both waits, first for the URL and then for the page. If the request fails, the screen
 * goes back and shows a toast; on leaving, the session is checked again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PublicKey } from '@/platform/settings/configuration';
import { WebPage } from '@/platform/webViews/WebPage';
import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { getState } from '@/services/storeAccess';
import { showAccountDeactivated } from '@/session/accountAlerts';
import { signOutAllServices, verifyToken } from '@/state/authentication/authenticationSlice';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { useAppDispatch } from '@/state/storeHooks';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { createTemporaryAccessUrl } from './profileApi';

/**
 * Gives `undefined` for text that isn't a URL, where the constructor would throw.
 */
const originOf = (url: string) => (URL.canParse(url) ? new URL(url).origin : undefined);

/** Adds `ref=mobile`, so that the page sends messages to the app. */
function addMobileRef(url: string) {
  // URLs of other pages and those that already have the parameter stay as they are, so a second
  // pass adds nothing. For example, `/profile-settings?a=1` ends in `?a=1&ref=mobile`, and without
  // a query it ends in `?ref=mobile`.
  const hasMobileRef = !url.includes('/profile-settings') || url.includes('ref=mobile');
  return hasMobileRef ? url : `${url}${url.includes('?') ? '&' : '?'}ref=mobile`;
}

/** Checks the session on unmount, because the user may have changed their account or password. */
function useCheckOnLeaving() {
  const dispatch = useAppDispatch();
  useEffect(
    () => () => {
      // Read at the time of leaving, not during rendering, so a sign-out that has cleared the
      // token by then is noticed. Without a token, or with a deleted account, no check is sent.
      const { accessToken, currentUser } = getState().authentication;
      if (accessToken && !currentUser.deletedAt) dispatch(verifyToken());
    },
    [dispatch],
  );
}

/** Shows the web app's page to change the password or delete the account. */
export function WebviewProfileSetting() {
  const dispatch = useAppDispatch();
  const goBack = useGoBack();
  const [url, setUrl] = useState('');
  const [isLoading, setIsLoading] = useState(true);
  useCheckOnLeaving();

  useEffect(() => {
    // Tells a failure on the open screen from one after leaving. The late one is still reported,
    // but mustn't call `goBack` or show a toast over another screen.
    let isShown = true;
    createTemporaryAccessUrl()
      .then(({ data }) => {
        // Sends an answer without a URL down the same path as a failed request; otherwise the
        // spinner would stay forever.
        if (!data) throw new Error('No URL');
        setUrl(addMobileRef(data));
      })
      .catch((error) => {
        Crashlog.reportError(error);
        if (!isShown) return;
        goBack();
        ToastService.error({ msg: 'Something went wrong. Please try again!' });
      });
    return () => {
      isShown = false;
    };
  }, [goBack]);

  const signOut = () => dispatch(signOutAllServices({ logOutOrySession: true }));
  // Both ways of logging out share one action. The type admits `undefined`, so the call below has
  // to be optional.
  const answers: { [message: string]: (() => void) | undefined } = {
    stayLoggedIn: goBack,
    logoutSuccess: signOut,
    forceLogout: signOut,
    deleteAccountSuccess: showAccountDeactivated,
  };
  const handleMessage = (message: string, origin: string, isOwn: boolean) => {
    // A message counts if `WebPage` marks it as the page's own or if its origin equals that of
    // `APP_BASE_URL`; others are dropped.
    if (isOwn || origin === originOf(PublicKey().APP_BASE_URL)) answers[message]?.();
  };

  // The page is mounted under the spinner, since `onLoaded` can't fire without it. It waits for a
  // URL, because `url` starts out empty.
  return (
    <View style={styles.page}>
      <TavixHeader />
      {!!url && (
        <WebPage
          title="Profile settings"
          url={url}
          correctUrl={addMobileRef}
          onLoaded={() => setIsLoading(false)}
          onMessage={handleMessage}
        />
      )}
      {isLoading && (
        <View style={styles.loading} accessibilityRole="progressbar" accessibilityLabel="Loading">
          <TavixLoadingIcon />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  loading: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
