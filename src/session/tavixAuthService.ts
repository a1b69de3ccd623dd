import { authBrowser } from '@/platform/authBrowser';
import { PublicKey } from '@/platform/configuration';
import { whileLoading } from '@/services/requests/loading';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { setIsOpenSignInModal } from '@/state/app/appSlice';
import { signInWithTavix } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { REDIRECT_URL } from './signInConstants';

export interface SignInParameters {
  invitationEmail?: string;
  invitationToken?: string;
  fromShareExtension?: boolean;
}

/** The link that started the app may lead here only after the first tap on the screen. */
const findInvitation = (): SignInParameters => {
  const route = NavigationService.getCurrentRoute();
  return (route && route.name === RouteName.SIGN_IN && route.params) || {};
};

const requestCode = (onLateCode: (code: string) => void) => {
  const { KRATOS_CLIENT_ID, AUTHORIZATION_END_POINT } = PublicKey();
  return authBrowser.requestCode({
    clientId: KRATOS_CLIENT_ID,
    authorizationEndpoint: AUTHORIZATION_END_POINT,
    returnAddress: REDIRECT_URL.Ory.login,
    onLateCode,
  });
};

/** The one object that talks with the identity provider. */
export const TavixAuthService = {
  async openSignInWithTavix(parameters: SignInParameters = {}) {
    // Read before the page opens: the parked link may be consumed while it is up.
    const formTemplateLink = Boolean(getState().documentUpload.templateDeepLink);
    const signIn = (code: string) => {
      const {
        invitationEmail = '',
        invitationToken = '',
        fromShareExtension = false,
      } = {
        ...parameters,
        ...findInvitation(),
      };
      dispatch(signInWithTavix({ code, invitationEmail, invitationToken, fromShareExtension, formTemplateLink }));
    };
    // Somebody may have signed in another way meanwhile.
    const signInLate = (code: string) => {
      if (!isSignedIn()) signIn(code);
    };
    try {
      signIn(await whileLoading(setIsOpenSignInModal, () => requestCode(signInLate)));
    } catch {
      // Closed, blocked or refused: the person is still where the sign-in began, and the page said why.
    }
  },

  signOut: (idToken = getState().authentication.idToken) =>
    authBrowser.endSession({
      issuer: PublicKey().KRATOS_ISSUER_URL,
      clientId: PublicKey().KRATOS_CLIENT_ID,
      idToken,
      returnAddress: REDIRECT_URL.Ory.logout,
    }),

  openWebsiteTavix: () => NavigationService.navigate(RouteName.WEBVIEW_PROFILE_SETTING),
};
