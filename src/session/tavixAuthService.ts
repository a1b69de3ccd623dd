import { PublicKey } from '@/platform/settings/configuration';
import { authBrowser } from '@/platform/signIn/authBrowser';
import { whileLoading } from '@/services/requests/loading';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { setIsOpenSignInModal } from '@/state/app/appSlice';
import { signInWithTavix } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { readInvitation } from './pendingInvitation';
import { REDIRECT_URL } from './signInConstants';

const requestCode = (onLateCode: (code: string) => void) => {
  const { KRATOS_CLIENT_ID, AUTHORIZATION_END_POINT } = PublicKey();
  return authBrowser.requestCode({
    clientId: KRATOS_CLIENT_ID,
    authorizationEndpoint: AUTHORIZATION_END_POINT,
    returnUrl: REDIRECT_URL.Ory.login,
    onLateCode,
  });
};

/** Signs in and out at the identity provider. */
export const TavixAuthService = {
  async openSignInWithTavix(fromShareExtension = false) {
    // Read before the page opens, because the link may be handled while it is open.
    const formTemplateLink = Boolean(getState().documentUpload.templateDeepLink);
    // Read the invitation after sign-in, because its link may arrive after the user has tapped the button.
    const signIn = (code: string) =>
      void dispatch(signInWithTavix({ code, ...readInvitation(), fromShareExtension, formTemplateLink }));
    // The user may have signed in another way meanwhile.
    const signInLate = (code: string) => {
      if (!isSignedIn()) signIn(code);
    };
    try {
      signIn(await whileLoading(setIsOpenSignInModal, () => requestCode(signInLate)));
    } catch {
      // The page was closed or blocked, or sign-in was rejected. No message is needed, since the user has seen that.
    }
  },

  signOut: (idToken = getState().authentication.idToken) =>
    authBrowser.endSession({
      issuer: PublicKey().KRATOS_ISSUER_URL,
      clientId: PublicKey().KRATOS_CLIENT_ID,
      idToken,
      returnUrl: REDIRECT_URL.Ory.logout,
    }),

  openWebsiteTavix: () => NavigationService.navigate(RouteName.WEBVIEW_PROFILE_SETTING),
};
