import type { IncomingFile } from '@/platform/arrivals/incomingFiles.types';
import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { fileStore } from '@/platform/files/fileStore';
import { ShareExtensionManager } from '@/services/nativeModules';

/** A copy in the app's documents folder. */
export interface CopiedFile extends IncomingFile {
  /** In bytes. */
  size: number;
}

/** Only accepts letters and digits, because other apps choose the name and it could contain a path. */
const extensionOf = (name: string) => /\.([a-z0-9]+)$/i.exec(name)?.[1].toLowerCase() ?? 'pdf';

/** Returns true for copies that the system has made for the app, which we have to delete ourselves. */
const isSystemCopy = (uri: string) => /^file:.*(Inbox|\/expo-sharing\/[^/]+)\/[^/]+$/.test(uri);

/** Copies a file to the app's documents folder, because the original may disappear with the other app. */
export async function copyIncomingFile({ uri: source, name }: IncomingFile): Promise<CopiedFile> {
  const uri = `${fileStore.documentDirectory}${randomId()}.${extensionOf(name)}`;
  await ShareExtensionManager.copyFileSystemToLocal(source, uri);
  if (isSystemCopy(source)) await discardFile(source);
  return { uri, name, size: await fileStore.size(uri) };
}
