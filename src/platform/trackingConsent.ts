/*
 * Resolves to whether tracking is permitted; a permission that is already granted is returned
 * without a new request.
 */
import { getTrackingPermissionsAsync, requestTrackingPermissionsAsync } from 'expo-tracking-transparency';
import type { AskTrackingConsent } from './trackingConsent.types';

export const askTrackingConsent: AskTrackingConsent = async () => {
  const { granted } = await getTrackingPermissionsAsync();
  return granted || (await requestTrackingPermissionsAsync()).granted;
};
