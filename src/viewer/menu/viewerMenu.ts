import { syncEntry } from '../cloud/cloudSync';
import { downloadEntry, sendACopyEntry } from '../saving/exportDocument';
import { shareEntry } from '../sharing';
import type { ViewerMenuEntry } from '../viewerMenuEntry';
import { copyLinkEntry, feedbackEntry, fileInfoEntry, starEntry, stylusSettingsEntry } from './documentEntries';
import { renameEntry } from './ModalRenameDocument';
import { makeACopyEntry, moveEntry } from './transferEntries';

/** Hides an entry for local files, which the server doesn't know yet. */
const stored =
  (entry: ViewerMenuEntry): ViewerMenuEntry =>
  (given) =>
    given.document._id ? entry(given) : undefined;

/** Also shows the entry to signed-out users, who are asked to sign in first. */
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
