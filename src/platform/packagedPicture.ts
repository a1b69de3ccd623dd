import { Asset } from 'expo-asset';
import { fileStore } from './fileStore';
import { randomId } from './randomId';
import { temporaryFolder } from './temporaryFolder';

/** A picture of the app package as a file of its own, for those who need bytes and not a view. */
export async function copyPackagedPicture(source: number) {
  const asset = Asset.fromModule(source);
  await asset.downloadAsync();
  const copy = `${temporaryFolder}${randomId()}.png`;
  await fileStore.copy(asset.localUri ?? asset.uri, copy);
  return copy;
}
