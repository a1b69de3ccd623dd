import { authBrowser } from '@/platform/authBrowser';
import { PublicKey } from '@/platform/configuration';
import { whileLoading } from '@/services/requests/loading';
import { dispatch, getState } from '@/services/storeAccess';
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

const requestCode = () => {
  const { KRATOS_CLIENT_ID, AUTHORIZATION_END_POINT } = PublicKey();
  return authBrowser.requestCode({
    clientId: KRATOS_CLIENT_ID,
    authorizationEndpoint: AUTHORIZATION_END_POINT,
    returnAddress: REDIRECT_URL.Ory.login,
  });
};

/** The one object that talks with the identity provider. */
export const TavixAuthService = {
  async openSignInWithTavix(parameters: SignInParameters = {}) {
    // Read before the page opens: the parked link may be consumed while it is up.
    const formTemplateLink = Boolean(getState().documentUpload.templateDeepLink);
    try {
      const code = await whileLoading(setIsOpenSignInModal, requestCode);
      const {
        invitationEmail = '',
        invitationToken = '',
        fromShareExtension = false,
      } = {
        ...parameters,
        ...findInvitation(),
      };
      dispatch(signInWithTavix({ code, invitationEmail, invitationToken, fromShareExtension, formTemplateLink }));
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
