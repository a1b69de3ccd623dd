import { syncEntry } from '../cloud/cloudSync';
import { downloadEntry, sendACopyEntry } from '../saving/exportDocument';
import type { ViewerSession } from '../session/ViewerSession';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';
import { copyLinkEntry, feedbackEntry, fileInfoEntry, starEntry } from './documentEntries';
import { stylusSettingsEntry } from './ModalDocumentSetting';
import { renameEntry } from './ModalRenameDocument';
import { shareEntry } from './sharing';
import { makeACopyEntry, moveEntry } from './transferEntries';

/** Hides an entry for local files, which the server doesn't know yet. */
const stored =
  (entry: ViewerMenuEntry): ViewerMenuEntry =>
  (given) =>
    given.document._id ? entry(given) : undefined;

/** The more menu, from top to bottom. */
export function createMenu({ dialog, signIn, viewer }: ViewerSession): ViewerMenuEntry[] {
  /** Also shows the entry to signed-out users, who are asked to sign in first. */
  const withAccount =
    (entry: ViewerMenuEntry): ViewerMenuEntry =>
    (given) => {
      const item = entry(given);
      return item && { ...item, onPress: signIn.withAccount(item.onPress) };
    };
  const storedOrVisitors = (entry: ViewerMenuEntry) =>
    withAccount((given) => (given.userId ? stored(entry)(given) : entry(given)));

  return [
    stored(fileInfoEntry),
    storedOrVisitors(makeACopyEntry(viewer, dialog)),
    downloadEntry(viewer),
    stored(renameEntry(dialog)),
    stored(copyLinkEntry),
    sendACopyEntry(viewer),
    storedOrVisitors(shareEntry),
    stored(starEntry),
    stored(moveEntry),
    syncEntry(viewer, dialog),
    withAccount(feedbackEntry),
    stylusSettingsEntry(dialog),
  ];
}
