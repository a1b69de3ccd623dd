import type { DocumentPermission } from '@/documents/documentPermissions';
import type { DocType } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import type { SelectorItemData } from '@/ui/components/SelectorItem';

interface MenuContext {
  document: DocumentDetail & { _id: string };
  userId: string;
  /** The list from which the document was opened. */
  docType: DocType;
  hasPermission: (permission: DocumentPermission) => boolean;
}

/** Returns the menu item, or undefined to hide it. Its `onPress` runs after the menu has closed. */
export type ViewerMenuEntry = (given: MenuContext) => SelectorItemData | undefined;
