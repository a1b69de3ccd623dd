import { Asset } from 'expo-asset';
import { fileStore } from './fileStore';
import { isBrowser } from './platformInfo';
import { randomId } from './randomId';
import { temporaryFolder } from './temporaryFolder';

/** A picture of the app package as a file of its own, for those who need bytes and not a view. */
export async function copyPackagedImage(source: number) {
  const { name, type, hash, uri } = Asset.fromModule(source);
  // A fresh record: Android's pictures count as being at hand, under a name that only its picture views understand.
  const asset = await new Asset({ name, type, hash, uri }).downloadAsync();
  const copy = `${temporaryFolder}${randomId()}.png`;
  const address = asset.localUri ?? asset.uri;
  // A browser knows its pictures by their place on the page's own server, which looks like a path on the device.
  await fileStore.copy(isBrowser ? new URL(address, location.href).href : address, copy);
  return copy;
}
