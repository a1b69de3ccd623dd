import { getResolvedSharedPayloadsAsync } from 'expo-sharing';
import { Linking } from 'react-native';
import { fileNameOf } from '../files/fileNameOf';
import { isAndroid, isIOS } from '../platformInfo';
import type { IncomingFile, IncomingFiles } from './incomingFiles.types';

/**
 * On iOS, files opened with the app arrive as file URLs, and shared ones as an "expo-sharing" link. File URLs are
 * ignored on Android, where any app could send one that points to this app's private files.
 */
const isFile = (link: string) => isIOS && link.startsWith('file:');
const isShare = (link: string) => link.includes('://expo-sharing');

async function readShare() {
  const [file] = await getResolvedSharedPayloadsAsync();
  if (!file?.contentUri) throw new Error('Nothing that could be opened was shared');
  return { uri: file.contentUri, name: file.originalName ?? fileNameOf(file.contentUri) };
}

export const incomingFiles: IncomingFiles = {
  onFile(listener, onFailure) {
    const follow = (link: string | null, isStart = false) => {
      const tell = (file: IncomingFile) => listener({ ...file, hasStartedApp: isStart && isAndroid });
      if (link && isFile(link)) tell({ uri: link, name: fileNameOf(link) || 'Document.pdf' });
      else if (link && isShare(link)) void readShare().then(tell, onFailure);
    };
    const subscription = Linking.addEventListener('url', ({ url }) => follow(url));
    void Linking.getInitialURL().then((link) => follow(link, true));
    return () => subscription.remove();
  },
};
