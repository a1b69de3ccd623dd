import { getDateFromAnnotNode, readXfdfDate } from '@/xfdf/annotationElement';
import { commandFor } from '@/xfdf/commandFor';
import { isDeleteXfdfCommand, isFieldCommand, readChanges } from '@/xfdf/commandReading';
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
import { isRedacted } from './redaction';

export type AnnotationChange = {
  annotationId: string;
  xfdf: string;
  annotationAction?: string;
  imageRemoteId?: string;
  changeId?: string;
  /** Page revision that the command's page number refers to. */
  pageRevision?: number;
};

/** XML doesn't preserve line breaks in attributes. */
const normalized = (author: string) => author.toLowerCase().replace(/\s+/g, ' ').trim();
const isSameAuthor = (one: string, other: string) => normalized(one) === normalized(other);

/**
 * True if the change only resolves a thread, which rewrites its first comment. Everyone who can comment may do that.
 */
function isOnlyResolved(xfdf: string, before: string | undefined): boolean {
  if (!PDFCore.isCommentAnnotation(xfdf)) return false;
  const words = (command: string) => {
    const document = readXml(command);
    return JSON.stringify([
      PDFCore.getCommentContent(command),
      // Compare the plain text, too, because other PDF viewers show it.
      document && firstByName(document, 'contents')?.textContent,
      ...['title', 'rect', 'page', 'color'].map((name) => PDFCore.getAttributeFromXfdf(command, name)),
    ]);
  };
  return before !== undefined && words(xfdf) === words(before);
}

/** Annotations created before signing in have "Guest" as their author. */
const withoutGuest = (author = '') => (author === 'Guest' ? '' : author);

/**
 * Returns the annotation's author, whatever the change says. Empty if only the file knows it and can't be read, or
 * doesn't say it either.
 */
function authorOf(document: StoredDocument, { annotationId, xfdf }: AnnotationChange, person: Person): string {
  const before = document.annotations.get(annotationId);
  if (before) return before.author;
  const inFile = document.fileContent?.annotations;
  const isNew = inFile ? !inFile.has(annotationId) : PDFCore.getActionFromXfdf(xfdf) === 'add';
  return isNew ? person.email : withoutGuest(inFile?.get(annotationId)?.author);
}

/** Returns the annotation's author. Throws if the caller may not change it, or names another author. */
function requireAuthor(database: Database, document: StoredDocument, person: Person, change: AnnotationChange): string {
  const role = documentRole(database, person, document) ?? fail('forbidden_resource');
  const may = (right: Parameters<typeof hasViewerPermission>[1]) =>
    hasViewerPermission(role, right, document.link.permission);
  const before = document.annotations.get(change.annotationId);
  const isField = isFieldCommand(change.xfdf);
  if (!may(isField ? 'fillForms' : 'mark')) fail('no_permission');
  if (isField && (!before || isFieldCommand(before.xfdf))) return person.email;
  const author = authorOf(document, change, person);
  const isOwn = isSameAuthor(author, person.email);
  if (!isOwn && !may('changeMarksOfOthers') && !isOnlyResolved(change.xfdf, before?.xfdf)) fail('no_permission');
  const claimed = withoutGuest(PDFCore.getAuthorEmailFromXfdf(change.xfdf));
  if (author && claimed && !isSameAuthor(author, claimed)) fail('no_permission', 'Somebody else wrote this.');
  return author || claimed;
}

const dayMs = 24 * 3600 * 1000;

/**
 * Rejects dates in the future, because the later of two changes wins. Allows for clocks that are wrong, also that of
 * whoever changed the annotation before.
 */
function checkDates(document: StoredDocument, { annotationId, xfdf }: AnnotationChange) {
  const before = document.annotations.get(annotationId);
  const inFile = document.fileContent?.annotations?.get(annotationId);
  const known = before ? PDFCore.getDateFromXfdf(before.xfdf) : readXfdfDate(inFile?.date ?? '');
  const latest = Math.max(Date.now(), known?.getTime() || 0) + dayMs;
  for (const { element } of readChanges(xfdf)) {
    const date = getDateFromAnnotNode(element);
    if (date && !(date.getTime() <= latest)) fail('invalid_input', 'This date lies in the future.');
  }
}

/** True if the stored annotation is newer or the same. Form fields have no date, so their last change always wins. */
const isOutdated = ({ xfdf }: AnnotationChange, before: Annotation | undefined) =>
  before !== undefined && !isFieldCommand(xfdf) && (xfdf === before.xfdf || isSuperseded(xfdf, before.xfdf));

const imageKey = (document: StoredDocument, person: Person, { imageRemoteId, xfdf }: AnnotationChange) => {
  const remoteId = imageRemoteId || PDFCore.getCustomDatasFromXfdf(xfdf, 'add')?.remoteId;
  // Accept only images uploaded for this document or by this user. Other ids could give access to private files.
  const isKnown = [`images/${document._id}/`, `signatures/${person._id}/`].some((start) => remoteId?.startsWith(start));
  return isKnown ? String(remoteId) : null;
};

/**
 * Stores a change, also a deletion: files that contain the annotation need it when they are reopened. Returns the
 * change with the current page number, or undefined if it is outdated or a repetition.
 */
export function storeAnnotation<Change extends AnnotationChange>(
  database: Database,
  document: StoredDocument,
  person: Person,
  given: Change,
  lastHolds = false,
): Change | undefined {
  const { annotationId, changeId, pageRevision } = given;
  const command = commandFor(given) || fail('invalid_input');
  // The client repeats changes if the acknowledgement got lost.
  if (changeId && document.appliedChangeIds.has(changeId)) return undefined;
  const xfdf =
    withNewPageNumber(command, (page) => currentPageIndex(document, page, pageRevision)) ?? fail('page_deleted');
  const change = { ...given, xfdf, pageRevision: document.pageChanges.length };
  const author = requireAuthor(database, document, person, change);
  checkDates(document, change);
  if (isRedacted(document, change, pageRevision)) fail('annotation_deleted');
  const before = document.annotations.get(annotationId);
  if (!lastHolds && isOutdated(change, before)) {
    const isLost = isDeleteXfdfCommand(before?.xfdf) && !isDeleteXfdfCommand(xfdf) && before?.changedBy !== person._id;
    // The sender has to know that nobody will see the change.
    return isLost ? fail('annotation_deleted') : undefined;
  }
  if (changeId) document.appliedChangeIds.add(changeId);
  document.annotations.set(annotationId, { annotationId, xfdf, author, changedBy: person._id });
  if (document.service === 'google') document.unsynced.add(annotationId);
  const image = imageKey(document, person, change);
  if (image) document.images.add(image);
  document.lastModify = Date.now();
  return change;
}
