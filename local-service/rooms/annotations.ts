import { commandFor } from '@/xfdf/commandFor';
import { isFieldCommand } from '@/xfdf/commandReading';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import { PDFCore } from '@/xfdf/pdfCore';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { documentRole } from '../database/access';
import type { Database } from '../database/Database';
import { fail } from '../database/errors';
import type { Annotation, Person, StoredDocument } from '../database/records';
import { currentPageIndex } from './pageSteps';

export type AnnotationChange = {
  annotationId: string;
  xfdf: string;
  annotationAction?: string;
  imageRemoteId?: string;
  changeId?: string;
  /** The pages that the command's page number means: those after so many changes. */
  pageRevision?: number;
};

const sameAddress = (one: string | null, other: string) => one?.toLowerCase() === other.toLowerCase();

/** Resolving a thread rewrites its first comment without changing what it says; everybody who may comment may do that. */
function isOnlyResolved(xfdf: string, before: string | undefined): boolean {
  if (!PDFCore.isCommentAnnotation(xfdf)) return false;
  const words = (command: string) => {
    const document = readXml(command);
    return JSON.stringify([
      PDFCore.getCommentContent(command),
      // Other programs show the plain text.
      document && firstByName(document, 'contents')?.textContent,
      ...['title', 'rect', 'page', 'color'].map((name) => PDFCore.getAttributeFromXfdf(command, name)),
    ]);
  };
  return before !== undefined && words(xfdf) === words(before);
}

/** Marks made before somebody signed in carry the guest's name. */
function claimedAuthor(xfdf: string, person: Person): string {
  const title = PDFCore.getAuthorEmailFromXfdf(xfdf);
  return !title || title === 'Guest' ? person.email : title;
}

/** Who made the mark. A new one says so itself, and somebody who may not change the marks of others must be its author. */
function requireAuthor(database: Database, document: StoredDocument, person: Person, change: AnnotationChange): string {
  const role = documentRole(database, person, document) ?? fail('forbidden_resource');
  const may = (right: Parameters<typeof hasViewerPermission>[1]) =>
    hasViewerPermission(role, right, document.link.permission);
  const before = document.annotations.get(change.annotationId);
  const isField = isFieldCommand(change.xfdf);
  if (!may(isField ? 'fillForms' : 'mark')) fail('no_permission');
  if (isField && (!before || isFieldCommand(before.xfdf))) return person.email;
  const author = before?.author ?? claimedAuthor(change.xfdf, person);
  const isOwn = sameAddress(author, person.email);
  if (!isOwn && !may('changeMarksOfOthers') && !isOnlyResolved(change.xfdf, before?.xfdf)) fail('no_permission');
  return author;
}

/** Also true for a change that is stored already. The value of a form field has no date: there the last message wins. */
const isOutdated = ({ xfdf }: AnnotationChange, before: Annotation | undefined, sender: string) =>
  before !== undefined &&
  !isFieldCommand(xfdf) &&
  (xfdf === before.xfdf || isSuperseded(xfdf, before.xfdf, before.changedBy === sender));

const imageKey = (document: StoredDocument, person: Person, { imageRemoteId, xfdf }: AnnotationChange) => {
  const remoteId = imageRemoteId || PDFCore.getCustomDatasFromXfdf(xfdf, 'add')?.remoteId;
  // Only pictures that were put here for this document or this person: an id from elsewhere would open somebody's file.
  const isKnown = [`images/${document._id}/`, `signatures/${person._id}/`].some((start) => remoteId?.startsWith(start));
  return isKnown ? String(remoteId) : null;
};

/**
 * Keeps the change, deletions included: files saved with their marks need them on reopening. Gives it as it is for the
 * pages of now, or nothing when it came too late or twice.
 */
export function storeAnnotation<Change extends AnnotationChange>(
  database: Database,
  document: StoredDocument,
  person: Person,
  given: Change,
  sender: string,
  lastHolds = false,
): Change | undefined {
  const { annotationId, changeId, pageRevision } = given;
  const command = commandFor(given) || fail('invalid_input');
  // Sent again after a lost connection, though it had arrived.
  if (changeId && document.appliedChangeIds.has(changeId)) return undefined;
  const xfdf =
    withNewPageNumber(command, (page) => currentPageIndex(document, page, pageRevision)) ?? fail('page_deleted');
  const change = { ...given, xfdf, pageRevision: document.pageChanges.length };
  const author = requireAuthor(database, document, person, change);
  if (changeId) document.appliedChangeIds.add(changeId);
  const before = document.annotations.get(annotationId);
  if (!lastHolds && isOutdated(change, before, sender)) return undefined;
  document.annotations.set(annotationId, { annotationId, xfdf, author, changedBy: sender });
  if (document.service === 'google') document.unsynced.add(annotationId);
  const image = imageKey(document, person, change);
  if (image) document.images.add(image);
  document.lastModify = Date.now();
  return change;
}
