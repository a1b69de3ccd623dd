import type { DocumentPermission } from '@/documents/documentPermissions';
import type { DocType } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import type { SelectorItemData } from '@/ui/components/SelectorItem';
import { syncEntry } from '../cloud/cloudSync';
import { downloadEntry, sendACopyEntry } from '../handOutDocument';
import { shareEntry } from '../sharing';
import type { ViewerSession } from '../ViewerSession';
import { copyLinkEntry, feedbackEntry, fileInfoEntry, starEntry, stylusSettingsEntry } from './documentEntries';
import { renameEntry } from './ModalRenameDocument';
import { makeACopyEntry, moveEntry } from './placeEntries';

interface MenuGiven {
  session: ViewerSession;
  document: DocumentDetail & { _id: string };
  userId: string;
  /** The list from which the document was opened. */
  docType: DocType;
  hasPermission: (permission: DocumentPermission) => boolean;
}

/** What the entry is for the open document; nothing where it has no use. The menu is gone by the time it acts. */
export type ViewerMenuEntry = (given: MenuGiven) => SelectorItemData | undefined;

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
