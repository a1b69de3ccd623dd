import { fileStore } from './fileStore';
import type { IncomingFile } from './incomingFiles.types';
import { randomId } from './randomId';

/** What another app writes behind the last dot may be anything, also a way to another folder. */
const endingOf = (name: string) => /\.([a-z0-9]+)$/i.exec(name)?.[1].toLowerCase() ?? 'pdf';

/** Copies a file where it outlives the app that it came from. */
export async function keepIncomingFile(source: string | Blob, name: string): Promise<IncomingFile> {
  const uri = `${fileStore.documentDirectory}${randomId()}.${endingOf(name)}`;
  if (typeof source === 'string') await fileStore.copy(source, uri);
  else await fileStore.write(uri, source);
  return { uri, name, size: await fileStore.size(uri) };
}
