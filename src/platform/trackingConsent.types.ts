/** Whether the person lets advertisers follow them; asks when they haven't been asked. */
export type RequestTrackingConsent = () => Promise<boolean>;
