interface CodeSignInConfiguration {
  clientId: string;
  clientSecret: string;
  /** Where a phone's browser returns to; the browser build returns to its own page. */
  redirectUrl: string;
  scopes: string[];
  /** May carry questions of its own, such as for lasting access. */
  authorizationEndpoint: string;
  tokenEndpoint: string;
}

interface CodeSignInTokens {
  accessToken: string;
  refreshToken: string;
}

/** Sign-in at another provider by an authorization code; rejects when the person closes the page or declines. */
export type SignInWithCode = (configuration: CodeSignInConfiguration) => Promise<CodeSignInTokens>;
