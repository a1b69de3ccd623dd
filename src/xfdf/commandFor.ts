import type { AnnotationItem, XfdfCommand } from './annotationDetail';
import { getAnnotationNode } from './annotationElement';
import { buildExportXfdfCommandProps, generateDeleteXfdfCommand } from './commandBuilding';
import { isFieldCommand, readChanges } from './commandReading';
import { AnnotationEvent } from './xfdfVocabulary';
import { readXml, serializeXml } from './xmlDocument';

/**
 * What a command says of the one annotation under whose id it came; nothing if it doesn't name it. A command may hold
 * several, and then comes once for each: whoever may change the one must not change the others with it.
 */
export function commandFor({ annotationId, xfdf }: AnnotationItem): XfdfCommand | undefined {
  const changes = readChanges(xfdf);
  if (isFieldCommand(xfdf)) return changes.length === 0 ? xfdf : undefined;
  const change = changes.find((each) => each.annotationId === annotationId);
  if (!change) return undefined;
  const { action, element } = change;
  if (action === AnnotationEvent.DELETE) return generateDeleteXfdfCommand(xfdf, annotationId);
  const own = changes.length === 1 ? xfdf : buildExportXfdfCommandProps(serializeXml(element), action)?.xfdfCommand;
  const [first, ...others] = readChanges(own);
  // Author and text are read from one element, wherever it stands: none may pose as the one that is changed.
  const read = getAnnotationNode(readXml(own));
  return others.length === 0 && (!read || read === first.element) ? own : undefined;
}
