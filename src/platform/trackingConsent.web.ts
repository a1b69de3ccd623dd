import type { AskTrackingConsent } from './trackingConsent.types';

/** Browsers have no such question, and without an answer nobody may be followed. */
export const askTrackingConsent: AskTrackingConsent = async () => false;
