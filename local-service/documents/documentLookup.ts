import { hasViewerPermission, type ViewerPermission } from '@/xfdf/viewerPermissions';
import { documentRole, isAtLeast, isManagingDocuments, locationRole } from '../database/access';
import { fail } from '../database/errors';
import type { DocumentRole, StoredDocument } from '../database/records';
import type { RequestContext } from '../server/RequestContext';

export function findDocument(call: RequestContext, documentId: string): StoredDocument {
  if (!/^[0-9a-f]{24}$/i.test(documentId)) fail('invalid_input');
  const document = call.database.documents.get(documentId);
  if (document) return document;
  return fail(call.database.deletedDocuments.has(documentId) ? 'document_has_been_deleted' : 'bad_request');
}

/** Returns the document. Throws unless the caller has at least the wanted role. */
export function requireDocument(
  call: RequestContext,
  documentId: string,
  wanted: DocumentRole = 'GUEST',
): StoredDocument {
  const document = findDocument(call, documentId);
  const role = documentRole(call.database, call.visitor, document);
  if (!role) fail('forbidden_resource');
  if (!isAtLeast(role, wanted)) fail('no_permission');
  return document;
}

export function hasPermission(call: RequestContext, document: StoredDocument, right: ViewerPermission): boolean {
  const role = documentRole(call.database, call.person, document) ?? undefined;
  return hasViewerPermission(role, right, document.link.permission);
}

/** Returns the document. Throws unless the caller has the permission. */
export function requirePermission(call: RequestContext, documentId: string, right: ViewerPermission): StoredDocument {
  const document = requireDocument(call, documentId);
  return hasPermission(call, document, right) ? document : fail('no_permission');
}

/** Returns the users with these email addresses who can read the document. */
export const readersAmong = ({ database }: RequestContext, document: StoredDocument, emails: string[]) =>
  emails
    .flatMap((email) => database.personByEmail(email) ?? [])
    .filter((person) => documentRole(database, person, document) !== null);

/** Owners, and admins of the document's Zurava or team, may move and delete it. */
export function canManage(call: RequestContext, document: StoredDocument): boolean {
  const { person, database } = call;
  return (
    documentRole(database, person, document) === 'OWNER' ||
    isManagingDocuments(locationRole(database, person, document.location))
  );
}
