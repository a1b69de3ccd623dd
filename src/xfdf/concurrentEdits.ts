import type { XfdfCommand } from './annotationDetail';
import { getDateFromXfdf, isDeleteXfdfCommand, isFieldCommand } from './commandReading';

const timeOf = (xfdf: XfdfCommand) => getDateFromXfdf(xfdf)?.getTime() || 0;

/**
 * Returns true if the known version of an annotation wins over one that arrives later. The server, the app and the
 * viewer all decide by this rule, so that every user ends up with the same annotation: the later date wins.
 */
export function isSuperseded(incoming: XfdfCommand, known: XfdfCommand): boolean {
  // The value of a form field can come under the ID of an annotation.
  if (incoming === known || isFieldCommand(incoming) !== isFieldCommand(known)) return false;
  const [time, knownTime] = [incoming, known].map(timeOf);
  // Deletions and form fields from older apps have no date. They count as made on arrival.
  if (time === 0 && (knownTime === 0 || isDeleteXfdfCommand(incoming) || isFieldCommand(incoming))) return false;
  // Dates have no fractions of a second, so they can be equal. Then the text decides.
  return time === knownTime ? incoming < known : time < knownTime;
}
