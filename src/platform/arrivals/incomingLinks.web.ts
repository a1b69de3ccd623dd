import { readLoadedLink } from '../settings/loadedUrl';
import { onExternalEvent } from './developmentBridge';
import type { IncomingLinks } from './incomingLinks.types';

/** Removes the link from the URL, so that a reload doesn't open it again and the browser history keeps no tokens. */
function consumeLoadedLink() {
  const link = readLoadedLink();
  if (link) window.history.replaceState(window.history.state, '', '/');
  return link;
}

let launchLink: string | null | undefined;

export const incomingLinks: IncomingLinks = {
  async getLaunchLink() {
    if (launchLink === undefined) launchLink = consumeLoadedLink();
    return launchLink;
  },
  onLink: (listener) => onExternalEvent('link', listener),
};
