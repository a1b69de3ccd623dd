import type { RequestTrackingConsent } from './trackingConsent.types';

/** Browsers have no such prompt, and without consent nobody may be tracked. */
export const requestTrackingConsent: RequestTrackingConsent = async () => false;
