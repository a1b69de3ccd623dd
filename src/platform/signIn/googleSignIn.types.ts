export interface GoogleAccount {
  email: string;
  /** Scopes that the user has granted. */
  scopes: string[];
}

export interface GoogleConfiguration {
  webClientId: string;
  scopes: string[];
  offlineAccess: boolean;
}

/** Google Sign-In. It remembers one account and refreshes its tokens. */
export interface GoogleSignIn {
  configure(configuration: GoogleConfiguration): void;
  hasPreviousSignIn(): boolean;
  /** Opens the sign-in page. Rejects if the user declines. */
  signIn(): Promise<void>;
  /** Restores the previous sign-in without user interaction. Rejects if there is none or it was revoked. */
  signInSilently(): Promise<GoogleAccount>;
  getCurrentUser(): GoogleAccount | undefined;
  getTokens(): Promise<{ accessToken: string; idToken: string }>;
  /** Requests additional scopes. Rejects if the user declines. */
  addScopes(scopes: string[]): Promise<void>;
  clearCachedAccessToken(accessToken: string): Promise<void>;
  revokeAccess(): Promise<void>;
  signOut(): Promise<void>;
}

/** Google's error message for a revoked token. Only signing in again helps then. */
export const REVOKED_TOKEN = 'Token has been expired or revoked';
