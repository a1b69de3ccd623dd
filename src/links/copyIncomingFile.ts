import { discardFile } from '@/platform/discardFile';
import { fileStore } from '@/platform/fileStore';
import type { IncomingFile } from '@/platform/incomingFiles.types';
import { randomId } from '@/platform/randomId';
import { ShareExtensionManager } from '@/services/nativeModules';

/** The app's own copy. */
export interface CopiedFile extends IncomingFile {
  /** In bytes. */
  size: number;
}

/** What another app writes behind the last dot may be anything, also a way to another folder. */
const extensionOf = (name: string) => /\.([a-z0-9]+)$/i.exec(name)?.[1].toLowerCase() ?? 'pdf';

/** Where phones put copies for the app, and leave them. Whatever lies elsewhere isn't ours to remove. */
const isSystemCopy = (uri: string) => /^file:.*(Inbox|\/expo-sharing\/[^/]+)\/[^/]+$/.test(uri);

/** Copies a file where it outlives the app that it came from. */
export async function copyIncomingFile({ uri: source, name }: IncomingFile): Promise<CopiedFile> {
  const uri = `${fileStore.documentDirectory}${randomId()}.${extensionOf(name)}`;
  await ShareExtensionManager.copyFileSystemToLocal(source, uri);
  if (isSystemCopy(source)) await discardFile(source);
  return { uri, name, size: await fileStore.size(uri) };
}
