import type { XfdfCommand } from './annotationDetail';
import { getActionFromXfdf, getDateFromXfdf, isDeleteXfdfCommand } from './commandReading';
import { AnnotationEvent } from './xfdfVocabulary';

/** For this long after a change, changes by other users may arrive that were made without knowing of it. */
const CONCURRENT_EDIT_MS = 5000;

export const isRecentChange = (changedAt = -Infinity, now = Date.now()) => now - changedAt < CONCURRENT_EDIT_MS;

const timeOf = (xfdf: XfdfCommand) => getDateFromXfdf(xfdf)?.getTime() || 0;

/**
 * Returns true if the known change of an annotation wins over one that arrives later. The server, the app and the
 * viewer all decide by this rule, so that every user ends up with the same annotation: the later change wins, and a
 * deletion wins over modifications.
 */
export function isSuperseded(incoming: XfdfCommand, known: XfdfCommand, isSameSender = false): boolean {
  if (isDeleteXfdfCommand(incoming)) return false;
  // Only Undo brings a deleted annotation back, by adding it again. A modification was made without knowing of the
  // deletion.
  if (isDeleteXfdfCommand(known)) return getActionFromXfdf(incoming) === AnnotationEvent.MODIFY;
  const difference = timeOf(incoming) - timeOf(known);
  if (difference !== 0) return difference < 0;
  // Dates have no fractions of a second, so they can be equal. Then the text decides, which gives every client the same
  // result. Messages of one sender arrive in order, so the later one wins.
  return !isSameSender && incoming < known;
}
