import { getShareExtensionKey, parseShareIntent, ShareIntentModule } from 'expo-share-intent';
import { AppState, Linking } from 'react-native';
import { fileNameOf } from './fileNameOf';
import type { IncomingFiles } from './incomingFiles.types';
import { isAndroid } from './platformFacts';

/** "Open with" hands over an address of the file, sharing leaves it with the system. */
const isFile = (link: string) => /^(file|content):/.test(link);
const isShare = (link: string) => link.includes('://dataUrl=');

export const incomingFiles: IncomingFiles = {
  onFile(listener, onFailure) {
    const askForShare = (link = '') => ShareIntentModule?.getShareIntent(link);
    const follow = (link: string | null) => {
      if (link && isFile(link)) listener({ uri: link, name: fileNameOf(link) || 'Document.pdf' });
      else if (link && isShare(link)) askForShare(link);
    };

    const subscriptions = [
      ShareIntentModule?.addListener('onChange', ({ value }) => {
        const file = parseShareIntent(value, {}).files?.[0];
        // Else the next look would find it again.
        void ShareIntentModule?.clearShareIntent(getShareExtensionKey({}));
        if (file) listener({ uri: file.path, name: file.fileName });
      }),
      ShareIntentModule?.addListener('onError', onFailure),
      Linking.addEventListener('url', ({ url }) => follow(url)),
      // Android tells of no link when something is shared.
      isAndroid ? AppState.addEventListener('change', (state) => state === 'active' && askForShare()) : undefined,
    ];
    void Linking.getInitialURL().then(follow);
    if (isAndroid) askForShare();
    return () => {
      for (const subscription of subscriptions) subscription?.remove();
    };
  },
};
