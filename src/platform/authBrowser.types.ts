interface AuthorizationRequest {
  clientId: string;
  authorizationEndpoint: string;
  returnAddress: string;
  /** Gets a code that arrives after the request was rejected as closed. */
  onLateCode: (code: string) => void;
}

interface EndSessionRequest {
  issuer: string;
  clientId: string;
  idToken: string;
  returnAddress: string;
}

/** What a failed end of the provider's session is marked with: the person is then still signed in there. */
export const END_SESSION_FAILED = 'end_session_failed';

export class EndSessionError extends Error {
  readonly code = END_SESSION_FAILED;

  constructor(
    message: string,
    /** The person closed the page, and knows. */
    readonly wasCancelled = false,
  ) {
    super(message);
  }
}

/** The way to the identity provider's pages, which lie outside the app. */
export interface AuthBrowser {
  /** Where the provider sends the person back to; `scheme` is the app's own on a phone. */
  returnAddresses(scheme: string): { login: string; logout: string };
  /** Resolves to the unredeemed authorization code; rejects when the page is closed, blocked or refuses. */
  requestCode(request: AuthorizationRequest): Promise<string>;
  /** Rejects with an `EndSessionError` while the provider's session is still open. */
  endSession(request: EndSessionRequest): Promise<void>;
  /** True in a window that is only the provider's way back: it hands the answer over and must start no app. */
  finishReturn(): boolean;
}
