import { getDateFromAnnotNode, readXfdfDate } from '@/xfdf/annotationElement';
import { commandFor } from '@/xfdf/commandFor';
import { isDeleteXfdfCommand, isFieldCommand, readChanges } from '@/xfdf/commandReading';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import { PDFCore } from '@/xfdf/pdfCore';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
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
const withoutBreaks = (text: string) => text.replace(/\s+/g, ' ').trim();
const normalized = (author: string) => withoutBreaks(author).toLowerCase();
const isSameAuthor = (one: string, other: string) => normalized(one) === normalized(other);

/** Returns the stored annotation. Ignores values of form fields, which can be sent under any ID. */
export function storedAnnotation({ annotations }: StoredDocument, annotationId: string): Annotation | undefined {
  const stored = annotations.get(annotationId);
  return stored && !isFieldCommand(stored.xfdf) ? stored : undefined;
}

const annotationInFile = ({ fileContent }: StoredDocument, annotationId: string) =>
  fileContent?.annotations?.get(annotationId);

/** Returns both texts of a comment, because other PDF viewers show the plain one. */
function textsOf(xfdf: string) {
  const document = readXml(xfdf);
  const plain = (document && firstByName(document, 'contents')?.textContent) ?? '';
  return [plain, PDFCore.getCommentContent(xfdf) ?? ''];
}

/** What remains of a comment that is resolved. */
const identityOf = (xfdf: string) =>
  JSON.stringify([
    PDFCore.getAnnotationNameTag(xfdf),
    ...textsOf(xfdf),
    ...['title', 'rect', 'page', 'color', 'inreplyto'].map((name) => PDFCore.getAttributeFromXfdf(xfdf, name)),
  ]);

/** Compares a command with a comment that came with the file. */
function isCommentOfFile(document: StoredDocument, { annotationId, xfdf }: AnnotationChange): boolean {
  const { author, comment } = annotationInFile(document, annotationId) ?? {};
  if (!author || !comment || PDFCore.getAnnotationNameTag(xfdf) !== AnnotationNodeName.Comment) return false;
  const [rect, page, parent] = ['rect', 'page', 'inreplyto'].map((name) => PDFCore.getAttributeFromXfdf(xfdf, name));
  const corners = rect.split(',').map(Number);
  const [plain, formatted] = textsOf(xfdf);
  return (
    !parent &&
    Number(page) === currentPageIndex(document, comment.pageIndex, document.fileRevision) &&
    comment.rect.every((value, index) => Math.abs(value - corners[index]) < 1) &&
    [plain, formatted === plain ? plain : removeHTMLTag(formatted)].every(
      (text) => withoutBreaks(text) === withoutBreaks(comment.text),
    )
  );
}

/**
 * True if the change only resolves a thread, which rewrites its first comment. Everyone who can comment may do that.
 */
function isOnlyResolved(document: StoredDocument, change: AnnotationChange): boolean {
  if (!PDFCore.isCommentAnnotation(change.xfdf)) return false;
  const before = storedAnnotation(document, change.annotationId);
  return before ? identityOf(change.xfdf) === identityOf(before.xfdf) : isCommentOfFile(document, change);
}

/** Annotations created before signing in have "Guest" as their author. */
const withoutGuest = (author = '') => (author === 'Guest' ? '' : author);

/**
 * Returns the annotation's author, whatever the change says. Empty if only the file knows it and can't be read, or
 * doesn't say it either.
 */
function authorOf(document: StoredDocument, { annotationId, xfdf }: AnnotationChange, person: Person): string {
  const before = storedAnnotation(document, annotationId);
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
  const before = storedAnnotation(document, change.annotationId);
  const isField = isFieldCommand(change.xfdf);
  if (!may(isField ? 'fillForms' : 'annotate')) fail('no_permission');
  if (isField && !before) return person.email;
  const author = authorOf(document, change, person);
  const isOwn = isSameAuthor(author, person.email);
  if (!isOwn && !may('changeAnnotationsOfOthers') && !isOnlyResolved(document, change)) fail('no_permission');
  const claimed = withoutGuest(PDFCore.getAuthorEmailFromXfdf(change.xfdf));
  if (author && claimed && !isSameAuthor(author, claimed)) fail('no_permission', 'Somebody else wrote this.');
  return author || claimed;
}

/** Adds the author if the change doesn't name one. Deletions never do. */
const signed = (xfdf: string, author: string) =>
  author && !isDeleteXfdfCommand(xfdf) && !withoutGuest(PDFCore.getAuthorEmailFromXfdf(xfdf))
    ? PDFCore.setAttributeForCommentNode(xfdf, 'title', author)
    : xfdf;

const minuteMs = 60_000;
const dayMs = 24 * 60 * minuteMs;

/**
 * Rejects dates in the future, because the later of two changes wins. Allows for clocks that are wrong. If that of the
 * previous change was, the next ones are dated a second later each.
 */
function checkDates(document: StoredDocument, { annotationId, xfdf }: AnnotationChange) {
  const before = isFieldCommand(xfdf)
    ? document.annotations.get(annotationId)
    : storedAnnotation(document, annotationId);
  const inFile = annotationInFile(document, annotationId);
  const known = before ? PDFCore.getDateFromXfdf(before.xfdf) : readXfdfDate(inFile?.date ?? '');
  const latest = Math.max(Date.now() + dayMs, (known?.getTime() || 0) + minuteMs);
  const dates = isFieldCommand(xfdf)
    ? [PDFCore.getDateFromXfdf(xfdf)]
    : readChanges(xfdf).map(({ element }) => getDateFromAnnotNode(element));
  for (const date of dates) {
    if (date && !(date.getTime() <= latest)) fail('invalid_input', 'This date lies in the future.');
  }
}

/** True if the stored annotation is newer or the same. */
const isOutdated = ({ xfdf }: AnnotationChange, before: Annotation | undefined) =>
  before !== undefined && (xfdf === before.xfdf || isSuperseded(xfdf, before.xfdf));

const imageKey = (document: StoredDocument, person: Person, { imageRemoteId, xfdf }: AnnotationChange) => {
  const remoteId = imageRemoteId || PDFCore.getCustomDatasFromXfdf(xfdf, 'add')?.remoteId;
  const [, folder] = /^(\w+\/\w+)\/[^/]+$/.exec(remoteId ?? '') ?? [];
  // Accept only images uploaded for this document or by this user. Other ids could give access to private files.
  const isKnown = folder === `images/${document._id}` || folder === `signatures/${person._id}`;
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
  const renumbered =
    withNewPageNumber(command, (page) => currentPageIndex(document, page, pageRevision)) ?? fail('page_deleted');
  const author = requireAuthor(database, document, person, { ...given, xfdf: renumbered });
  const xfdf = signed(renumbered, author);
  const change = { ...given, xfdf, pageRevision: document.pageChanges.length };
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
