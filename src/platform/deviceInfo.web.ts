/*
 * Gives the browser's counterpart of a phone's device details, taken from `navigator`, the package
 * version and the key-value store.
 */
import { version } from '../../package.json';
import { randomId } from './basics/randomId';
import type { DeviceInfo } from './deviceInfo.types';
import { androidVersionSdk, isTablet } from './platformInfo';
import { keyValueStore } from './storage/keyValueStore';

const DEVICE_ID = 'tavix:device-id';
const GIGABYTE = 1024 ** 3;

function readDeviceId() {
  const stored = keyValueStore.getString(DEVICE_ID);
  // An empty stored string counts as missing too, and is replaced by a new ID.
  if (stored) return stored;
  const made = randomId();
  // Stored before it is returned, so that later calls find the same ID for as long as the store
  // keeps it.
  keyValueStore.set(DEVICE_ID, made);
  return made;
}

export const deviceInfo: DeviceInfo = {
  getUserAgent: async () => navigator.userAgent,
  getUniqueId: async () => readDeviceId(),
  // `deviceMemory` is in gigabytes, and only some browsers have it.
  getTotalMemory: async () => ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) * GIGABYTE,
  isTabletDevice: isTablet,
  systemVersion: String(androidVersionSdk),
  brand: '',
  model: '',
  appVersion: version,
  buildNumber: '1',
};
