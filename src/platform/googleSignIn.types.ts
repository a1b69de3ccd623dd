export interface GoogleAccount {
  email: string;
  /** What the person has allowed. */
  scopes: string[];
}

export interface GoogleConfiguration {
  webClientId: string;
  scopes: string[];
  offlineAccess: boolean;
}

/** Google's own sign-in, which keeps one account for the app and renews its tokens. */
export interface GoogleSignIn {
  configure(configuration: GoogleConfiguration): void;
  hasPreviousSignIn(): boolean;
  /** Asks the person; rejects when they decline. */
  signIn(): Promise<void>;
  /** Takes up the previous sign-in without a question; rejects when there is none or it was revoked. */
  signInSilently(): Promise<GoogleAccount>;
  getCurrentUser(): GoogleAccount | undefined;
  getTokens(): Promise<{ accessToken: string; idToken: string }>;
  /** Asks for more than was allowed so far; rejects when they decline. */
  addScopes(scopes: string[]): Promise<void>;
  clearCachedAccessToken(accessToken: string): Promise<void>;
  revokeAccess(): Promise<void>;
  signOut(): Promise<void>;
}

/** With these words Google says that only a new sign-in helps. */
export const REVOKED_TOKEN = 'Token has been expired or revoked';
