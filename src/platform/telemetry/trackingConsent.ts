/*
 * Reads the current tracking permission first and requests it only if it isn't granted, then
 * resolves to the outcome.
 */
import { getTrackingPermissionsAsync, requestTrackingPermissionsAsync } from 'expo-tracking-transparency';
import type { RequestTrackingConsent } from './trackingConsent.types';

export const requestTrackingConsent: RequestTrackingConsent = async () => {
  const { granted } = await getTrackingPermissionsAsync();
  return granted || (await requestTrackingPermissionsAsync()).granted;
};
