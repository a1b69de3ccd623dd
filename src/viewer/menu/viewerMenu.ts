import { syncEntry } from '../cloud/cloudSync';
import { downloadEntry, sendACopyEntry } from '../saving/exportDocument';
import { shareEntry } from '../sharing';
import type { ViewerMenuEntry } from '../viewerMenuEntry';
import { copyLinkEntry, feedbackEntry, fileInfoEntry, starEntry, stylusSettingsEntry } from './documentEntries';
import { renameEntry } from './ModalRenameDocument';
import { makeACopyEntry, moveEntry } from './transferEntries';

/** For what the service does with its documents: it doesn't know a file of the device yet. */
const stored =
  (entry: ViewerMenuEntry): ViewerMenuEntry =>
  (given) =>
    given.document._id ? entry(given) : undefined;

/** The same, but visitors are led to the sign-in, after which it can be done. */
const storedOrVisitors =
  (entry: ViewerMenuEntry): ViewerMenuEntry =>
  (given) =>
    given.userId ? stored(entry)(given) : entry(given);

/** The more menu, from top to bottom. */
export const viewerMenu: ViewerMenuEntry[] = [
  stored(fileInfoEntry),
  storedOrVisitors(makeACopyEntry),
  downloadEntry,
  stored(renameEntry),
  stored(copyLinkEntry),
  sendACopyEntry,
  storedOrVisitors(shareEntry),
  stored(starEntry),
  stored(moveEntry),
  syncEntry,
  feedbackEntry,
  stylusSettingsEntry,
];
