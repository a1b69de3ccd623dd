import { RoleOfDocument } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import { signedInUser } from './signedInUser';

/** Returns what the user may do in the document. One without a role is the user's own. */
export const hasPermission = ({ roleOfDocument, shareSetting }: DocumentDetail, permission: ViewerPermission) =>
  hasViewerPermission(roleOfDocument || RoleOfDocument.OWNER, permission, shareSetting?.permission);

export const canChangeAnnotationOf = (document: DocumentDetail, author: string) =>
  hasPermission(document, author === signedInUser().email ? 'annotate' : 'changeAnnotationsOfOthers');
