import { type DocumentRight, mayWithDocument } from '@/xfdf/documentRights';
import type { Call } from '../server/Call';
import { documentRole, isAtLeast, isManagingDocuments, placeRole } from '../world/access';
import type { DocumentRole, StoredDocument } from '../world/records';
import { refuse } from '../world/refusal';

export function findDocument(call: Call, documentId: string): StoredDocument {
  if (!/^[0-9a-f]{24}$/i.test(documentId)) refuse('invalid_input');
  const document = call.world.documents.get(documentId);
  if (document) return document;
  return refuse(call.world.deletedDocuments.has(documentId) ? 'document_has_been_deleted' : 'bad_request');
}

/** The document, if the caller's role on it is at least the wanted one. */
export function requireDocument(call: Call, documentId: string, wanted: DocumentRole = 'GUEST'): StoredDocument {
  const document = findDocument(call, documentId);
  const role = documentRole(call.world, call.visitor, document);
  if (!role) refuse('forbidden_resource');
  if (!isAtLeast(role, wanted)) refuse('no_permission');
  return document;
}

export function hasRight(call: Call, document: StoredDocument, right: DocumentRight): boolean {
  const role = documentRole(call.world, call.person, document) ?? undefined;
  return mayWithDocument(role, right, document.link.permission);
}

/** The document, if the caller may do this in it. */
export function requireRight(call: Call, documentId: string, right: DocumentRight): StoredDocument {
  const document = requireDocument(call, documentId);
  return hasRight(call, document, right) ? document : refuse('no_permission');
}

/** Who of these addresses may read the document. */
export const readersAmong = ({ world }: Call, document: StoredDocument, emails: string[]) =>
  emails
    .flatMap((email) => world.personByEmail(email) ?? [])
    .filter((person) => documentRole(world, person, document) !== null);

/** Owners may move and delete; so may those who run the Zurava or team that the document lies in. */
export function mayManage(call: Call, document: StoredDocument): boolean {
  const { person, world } = call;
  return (
    documentRole(world, person, document) === 'OWNER' || isManagingDocuments(placeRole(world, person, document.place))
  );
}
