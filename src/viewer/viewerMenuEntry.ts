import type { DocumentPermission } from '@/documents/documentPermissions';
import type { DocType } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import type { SelectorItemData } from '@/ui/components/SelectorItem';
import type { ViewerSession } from './ViewerSession';

interface MenuContext {
  session: ViewerSession;
  document: DocumentDetail & { _id: string };
  userId: string;
  /** The list from which the document was opened. */
  docType: DocType;
  hasPermission: (permission: DocumentPermission) => boolean;
}

/** What the entry is for the open document; nothing where it has no use. The menu is gone by the time it acts. */
export type ViewerMenuEntry = (given: MenuContext) => SelectorItemData | undefined;
