import type { IncomingFile } from '@/platform/arrivals/incomingFiles.types';
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { ShareExtensionManager } from '@/services/nativeModules';
import { getExtensionFromFileName, getMimeTypeFromString } from '@/services/texts/fileNames';

/** A copy in the app's documents folder. */
export interface CopiedFile extends IncomingFile {
  /** In bytes. */
  size: number;
}

/**
 * Completes names like "Offer v1.5" as PDFs, because other apps may leave out the extension. Only accepts registered
 * ones, since the end of the name could also contain a path.
 */
const withExtension = (name: string) => (name.includes('.') && getMimeTypeFromString(name) ? name : `${name}.pdf`);

/** Returns true for copies that the system has made for the app, which we have to delete ourselves. */
const isSystemCopy = (uri: string) => /^file:.*(Inbox|\/expo-sharing\/[^/]+)\/[^/]+$/.test(uri);

/** Copies a file to the app's documents folder, because the original may disappear with the other app. */
export async function copyIncomingFile({ uri: source, name: givenName }: IncomingFile): Promise<CopiedFile> {
  const name = withExtension(givenName);
  const uri = `${fileStore.documentDirectory}${randomId()}.${getExtensionFromFileName(name)}`;
  await ShareExtensionManager.copyFileSystemToLocal(source, uri);
  if (isSystemCopy(source)) await discardFile(source);
  return { uri, name, size: await fileStore.size(uri) };
}
