import type { XfdfCommand } from './annotationDetail';
import { getActionFromXfdf, getDateFromXfdf, isDeleteXfdfCommand } from './commandReading';
import { AnnotationEvent } from './xfdfVocabulary';

/** For this long after a change, changes by other users may arrive that were made without knowing of it. */
const CONCURRENT_EDIT_MS = 5000;

export const isRecentChange = (changedAt = -Infinity, now = Date.now()) => now - changedAt < CONCURRENT_EDIT_MS;

const timeOf = (xfdf: XfdfCommand) => getDateFromXfdf(xfdf)?.getTime() || 0;

/**
 * Returns true if the known change of an annotation wins over one that arrives later. The server, the app and the viewer
 * all decide by this rule, so that every user ends up with the same annotation: the last writer wins, and deletions win.
 */
export function isSuperseded(incoming: XfdfCommand, known: XfdfCommand, isSameSender = false): boolean {
  if (isDeleteXfdfCommand(incoming)) return false;
  // Only Undo brings a deleted annotation back, and adds it again. A modification was made before the deletion was known.
  if (isDeleteXfdfCommand(known)) return getActionFromXfdf(incoming) === AnnotationEvent.MODIFY;
  const difference = timeOf(incoming) - timeOf(known);
  if (difference !== 0) return difference < 0;
  // Dates have no fractions of a second. Any order will do then, but one sender's messages arrive in the right one.
  return !isSameSender && incoming < known;
}
