import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { getDateFromAnnotNode, readXfdfDate } from '@/xfdf/annotationElement';
import { commandFor } from '@/xfdf/commandFor';
import { isDeleteXfdfCommand, isFieldCommand, readChanges } from '@/xfdf/commandReading';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import { PDFCore } from '@/xfdf/pdfCore';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import type { Database } from '../database/Database';
import { fail } from '../database/errors';
import type { Annotation, Person, StoredDocument } from '../database/records';
import { annotationInFile, requireAuthor, signed } from './annotationAuthors';
import { currentPageIndex } from './pageSteps';
import { isRedacted } from './redaction';

export type AnnotationChange = AnnotationItem & {
  annotationAction?: string;
  imageRemoteId?: string;
  changeId?: string;
  /** Page revision that the command's page number refers to. */
  pageRevision?: number;
};

const minuteMs = 60_000;
const dayMs = 24 * 60 * minuteMs;

/**
 * Rejects dates in the future, because the later of two changes wins. Allows for clocks that are wrong. If that of the
 * previous change was, the next ones are dated a second later each.
 */
function checkDates(
  document: StoredDocument,
  { annotationId, xfdf }: AnnotationChange,
  before: Annotation | undefined,
) {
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

function imageOf(document: StoredDocument, person: Person, { imageRemoteId, xfdf }: AnnotationChange) {
  const remoteId = imageRemoteId || PDFCore.getCustomDatasFromXfdf(xfdf, PDFCore.getActionFromXfdf(xfdf)).remoteId;
  if (!remoteId || document.images.has(remoteId)) return remoteId;
  const [, folder] = /^(\w+\/\w+)\/[^/]+$/.exec(remoteId) ?? [];
  // Accept only images uploaded for this document or by this user. Other ids could give access to private files.
  const isKnown = folder === `images/${document._id}` || folder === `signatures/${person._id}`;
  return isKnown ? remoteId : undefined;
}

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
  // A command for an annotation can't change a form field of the same name.
  const stored = isFieldCommand(xfdf) ? document.fieldValues : document.annotations;
  const before = stored.get(annotationId);
  checkDates(document, change, before);
  if (isRedacted(document, change, pageRevision)) fail('annotation_deleted');
  const root = document.annotations.get(PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto'));
  if (isDeleteXfdfCommand(root?.xfdf) && !isDeleteXfdfCommand(xfdf)) fail('annotation_deleted');
  if (!lastHolds && isOutdated(change, before)) {
    const isLost = isDeleteXfdfCommand(before?.xfdf) && !isDeleteXfdfCommand(xfdf) && before?.changedBy !== person._id;
    // The sender has to know that nobody will see the change.
    return isLost ? fail('annotation_deleted') : undefined;
  }
  if (changeId) document.appliedChangeIds.add(changeId);
  const image = isDeleteXfdfCommand(xfdf) ? undefined : imageOf(document, person, change);
  if (image) document.images.add(image);
  stored.set(annotationId, { annotationId, xfdf, author, changedBy: person._id, imageRemoteId: image });
  if (document.service === 'google') document.unsynced.add(annotationId);
  document.lastModify = Date.now();
  return change;
}
