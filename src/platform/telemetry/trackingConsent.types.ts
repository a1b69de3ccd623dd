/** Resolves to true if the user allows advertising tracking. Prompts the user if they haven't decided yet. */
export type RequestTrackingConsent = () => Promise<boolean>;
