import { getResolvedSharedPayloadsAsync } from 'expo-sharing';
import { Linking } from 'react-native';
import { fileNameOf } from './fileNameOf';
import type { IncomingFiles } from './incomingFiles.types';

/** An iPhone hands over the address of what is opened with the app. Everything else is shared, which only a link tells. */
const isFile = (link: string) => link.startsWith('file:');
const isShare = (link: string) => link.includes('://expo-sharing');

async function readShare() {
  const [file] = await getResolvedSharedPayloadsAsync();
  if (!file?.contentUri) throw new Error('Nothing that could be opened was shared');
  return { uri: file.contentUri, name: file.originalName ?? fileNameOf(file.contentUri) };
}

export const incomingFiles: IncomingFiles = {
  onFile(listener, onFailure) {
    const follow = (link: string | null) => {
      if (link && isFile(link)) listener({ uri: link, name: fileNameOf(link) || 'Document.pdf' });
      else if (link && isShare(link)) void readShare().then(listener, onFailure);
    };
    const subscription = Linking.addEventListener('url', ({ url }) => follow(url));
    void Linking.getInitialURL().then(follow);
    return () => subscription.remove();
  },
};
