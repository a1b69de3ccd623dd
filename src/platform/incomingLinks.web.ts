import { onExternalEvent } from './developmentBridge';
import type { IncomingLinks } from './incomingLinks.types';
import { readLoadedLink } from './pageAddress';

/** Taken out of the address, a reload doesn't open it again, and no token stays in the history. */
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
