import { Asset } from 'expo-asset';
import { randomId } from '../basics/randomId';
import { isBrowser } from '../platformInfo';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

/**
 * True for Android's copies of bundled files, which Expo keeps in the cache. They belong to the app, not to the user,
 * and a web view may just be loading one.
 */
export const isPackagedFile = (uri: string) => uri.includes('/ExponentAsset-');

/** Copies a bundled image to a file, for callers that need its bytes. */
export async function copyPackagedImage(source: number) {
  const { name, type, hash, uri } = Asset.fromModule(source);
  // Creates a new `Asset`: on Android, bundled images count as downloaded, but their URI only works in image views.
  const asset = await new Asset({ name, type, hash, uri }).downloadAsync();
  const copy = `${temporaryFolder}${randomId()}.png`;
  const url = asset.localUri ?? asset.uri;
  // In the browser, bundled images have a URL path, which `fileStore` would mistake for a path on the device.
  await fileStore.copy(isBrowser ? new URL(url, location.href).href : url, copy);
  return copy;
}
