/*
 * Turns a fixed table of titles and paragraphs into small stand-alone HTML pages. A name is looked
 * up in the table, and the entry's title and paragraphs are escaped and set into one template
 * together with the shared style. Nothing is changed or remembered between calls, so a page
 * depends on its name alone.
 */
import { escaped, pageStyle } from '../account/pageStyle';

interface InfoPage {
  title: string;
  /**
   * Each string becomes a paragraph of its own. Markup in it would show up literally, because it
   * is escaped.
   */
  text: string[];
}

const support = 'This is the local service that the app is developed with: nobody reads messages sent from here.';

/** Placeholders for external pages that the app links to. Each deployment has its own. */
const pages: Record<string, InfoPage> = {
  'app-store': { title: 'App Store', text: ['Here iPhones and iPads would get the newest version of Tavix.'] },
  'play-store': {
    title: 'Play Store',
    text: ['Here Android phones and tablets would get the newest version of Tavix.'],
  },
  support: { title: 'Contact support', text: [support, 'A deployment gives the address of its own support.'] },
  'delete-account': {
    title: 'Delete your account',
    text: ['An account is deactivated in the app: Settings, then Account. Support deletes it for good.', support],
  },
  'web-app': { title: 'Tavix on the web', text: ['Here the web application would open, with the same documents.'] },
  guide: {
    title: 'Guide',
    text: [
      'Tap the round button to upload a file. Tap a document to read, mark and sign it.',
      'Hold a document to select several. The three dots beside it lead to everything else.',
    ],
  },
  help: {
    title: 'Help center',
    text: [
      'Documents: My Documents is yours alone, Shared with me holds what others have opened to you.',
      'Workspaces: tap the name at the top to change between your own and those of your Zuravas.',
      support,
    ],
  },
  terms: {
    title: 'Terms of use',
    text: [
      'A deployment states its own terms here. This local service keeps everything in memory and forgets it when it ends.',
    ],
  },
};

/**
 * Returns the whole page as one string, or undefined if the lookup finds nothing, which leaves the
 * choice of an error to the caller.
 */
export function infoPage(name: string): string | undefined {
  const page = pages[name];
  return (
    page &&
    `<!doctype html><html lang="en"><meta charset="utf-8"><link rel="icon" href="data:,">
<meta name="viewport" content="width=device-width, initial-scale=1"><title>${escaped(page.title)}</title>
<style>${pageStyle}</style><main><h1>${escaped(page.title)}</h1>${page.text.map((text) => `<p>${escaped(text)}</p>`).join('')}</main></html>`
  );
}
