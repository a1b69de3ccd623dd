import type { RequestTrackingConsent } from './trackingConsent.types';

/** Browsers have no such question, and without an answer nobody may be followed. */
export const requestTrackingConsent: RequestTrackingConsent = async () => false;
