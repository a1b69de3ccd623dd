interface CodeSignInConfiguration {
  clientId: string;
  clientSecret: string;
  /** Redirect URI on phones. The browser build uses its own page instead. */
  redirectUrl: string;
  scopes: string[];
  /** May contain query parameters, such as one that requests a refresh token. */
  authorizationEndpoint: string;
  tokenEndpoint: string;
}

interface CodeSignInTokens {
  accessToken: string;
  refreshToken: string;
}

/** Signs in at a cloud drive with an authorization code. Rejects if the user closes the page or declines. */
export type SignInWithCode = (configuration: CodeSignInConfiguration) => Promise<CodeSignInTokens>;
