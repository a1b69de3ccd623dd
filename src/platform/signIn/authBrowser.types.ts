interface AuthorizationRequest {
  clientId: string;
  authorizationEndpoint: string;
  returnUrl: string;
  /** Called with a code that arrives after the request was rejected because the page seemed closed. */
  onLateCode: (code: string) => void;
}

interface EndSessionRequest {
  issuer: string;
  clientId: string;
  idToken: string;
  returnUrl: string;
}

/** Error code for a failed sign-out at the provider: the user is still signed in there. */
export const END_SESSION_FAILED = 'end_session_failed';

export class EndSessionError extends Error {
  readonly code = END_SESSION_FAILED;

  constructor(
    message: string,
    /** True if the user closed the page, so no error message is needed. */
    readonly wasCancelled = false,
  ) {
    super(message);
  }
}

/** Opens the identity provider's pages for signing in and out. */
export interface AuthBrowser {
  /** Redirect URIs. `scheme` is the app's URL scheme, used on phones. */
  returnUrls(scheme: string): { login: string; logout: string };
  /** Resolves to the authorization code. Rejects if the page is closed or blocked, or the provider reports an error. */
  requestCode(request: AuthorizationRequest): Promise<string>;
  /** Rejects with an `EndSessionError` if the provider's session is still open. */
  endSession(request: EndSessionRequest): Promise<void>;
  /**
   * Returns true in a popup that the provider has redirected back. It only passes on the response; don't start the app.
   */
  finishReturn(): boolean;
}
