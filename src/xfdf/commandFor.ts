import type { AnnotationItem, XfdfCommand } from './annotationDetail';
import { getAnnotationNode, getAttributeFromAnnotionNode } from './annotationElement';
import { buildExportXfdfCommandProps, generateDeleteXfdfCommand } from './commandBuilding';
import { isFieldCommand, readChanges } from './commandReading';
import { AnnotationEvent } from './xfdfVocabulary';
import { readXml, serializeXml } from './xmlDocument';

/**
 * Returns the part of a command that changes the annotation with the given ID, or undefined if there is none. A command
 * for several annotations is sent once for each of them, and permission to change one must not include the others.
 */
export function commandFor({ annotationId, xfdf }: AnnotationItem): XfdfCommand | undefined {
  const changes = readChanges(xfdf);
  if (isFieldCommand(xfdf)) return changes.length === 0 ? xfdf : undefined;
  const change = changes.find((each) => each.annotationId === annotationId);
  if (!change) return undefined;
  const { action, element } = change;
  if (action === AnnotationEvent.DELETE) {
    return generateDeleteXfdfCommand(xfdf, annotationId, getAttributeFromAnnotionNode(element, 'date'));
  }
  const own = changes.length === 1 ? xfdf : buildExportXfdfCommandProps(serializeXml(element), action)?.xfdfCommand;
  const [first, ...others] = readChanges(own);
  // Author and text are read from the element with the lowest rank. Reject the command if that isn't the changed one.
  const read = getAnnotationNode(readXml(own));
  return others.length === 0 && (!read || read === first.element) ? own : undefined;
}
