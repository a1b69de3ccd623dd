import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { isDeleteXfdfCommand, isFieldCommand } from '@/xfdf/commandReading';
import { PDFCore } from '@/xfdf/pdfCore';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { documentRole } from '../database/access';
import type { Database } from '../database/Database';
import { fail } from '../database/errors';
import type { Person, StoredDocument } from '../database/records';
import { currentPageIndex } from './pageSteps';

/** XML doesn't preserve line breaks in attributes. */
const withoutBreaks = (text: string) => text.replace(/\s+/g, ' ').trim();
/** The formatted text has tags in place of line breaks, and older apps left them out of the plain one, too. */
const withoutSpaces = (text: string) => text.replace(/\s+/g, '');
const normalized = (author: string) => withoutBreaks(author).toLowerCase();
const isSameAuthor = (one: string, other: string) => normalized(one) === normalized(other);

export const annotationInFile = ({ fileContent }: StoredDocument, annotationId: string) =>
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
function isCommentOfFile(document: StoredDocument, { annotationId, xfdf }: AnnotationItem): boolean {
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
      (text) => withoutSpaces(text) === withoutSpaces(comment.text),
    )
  );
}

/**
 * True if the change only resolves a thread, which rewrites its first comment. Everyone who can comment may do that.
 */
function isOnlyResolved(document: StoredDocument, change: AnnotationItem): boolean {
  if (!PDFCore.isCommentAnnotation(change.xfdf)) return false;
  const before = document.annotations.get(change.annotationId);
  return before ? identityOf(change.xfdf) === identityOf(before.xfdf) : isCommentOfFile(document, change);
}

/** Annotations created before signing in have "Guest" as their author. */
const withoutGuest = (author = '') => (author === 'Guest' ? '' : author);

/**
 * Returns the annotation's author, whatever the change says. Empty if only the file knows it and can't be read, or
 * doesn't say it either.
 */
function authorOf(document: StoredDocument, { annotationId, xfdf }: AnnotationItem, person: Person): string {
  const before = document.annotations.get(annotationId);
  if (before) return before.author;
  const inFile = document.fileContent?.annotations;
  const isNew = inFile ? !inFile.has(annotationId) : PDFCore.getActionFromXfdf(xfdf) === 'add';
  return isNew ? person.email : withoutGuest(inFile?.get(annotationId)?.author);
}

/** Returns the annotation's author. Throws if the caller may not change it, or names another author. */
export function requireAuthor(
  database: Database,
  document: StoredDocument,
  person: Person,
  change: AnnotationItem,
): string {
  const role = documentRole(database, person, document) ?? fail('forbidden_resource');
  const may = (right: Parameters<typeof hasViewerPermission>[1]) =>
    hasViewerPermission(role, right, document.link.permission);
  const isField = isFieldCommand(change.xfdf);
  if (!may(isField ? 'fillForms' : 'annotate')) fail('no_permission');
  if (isField) return person.email;
  const author = authorOf(document, change, person);
  const isOwn = isSameAuthor(author, person.email);
  if (!isOwn && !may('changeAnnotationsOfOthers') && !isOnlyResolved(document, change)) fail('no_permission');
  const claimed = withoutGuest(PDFCore.getAuthorEmailFromXfdf(change.xfdf));
  if (author && claimed && !isSameAuthor(author, claimed)) fail('no_permission', 'Somebody else wrote this.');
  return author || claimed;
}

/** Adds the author if the change doesn't name one. Deletions never do. */
export const signed = (xfdf: string, author: string) =>
  author && !isDeleteXfdfCommand(xfdf) && !withoutGuest(PDFCore.getAuthorEmailFromXfdf(xfdf))
    ? PDFCore.setAttributeForCommentNode(xfdf, 'title', author)
    : xfdf;
