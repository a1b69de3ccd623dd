/*
 * Converts XFDF commands between text and plain element trees, and reads or changes such trees.
 * `readCommand` copies the parsed XML recursively, including names it doesn't know, so that
 * `writeElement` can put them back later. The two functions that write whole commands insert their
 * elements into fixed templates. Changes never touch the given element: the `with…` functions
 * return a copy, or the same object if a flag is already as wanted. Nothing here keeps state
 * between calls.
 */
import { DELETE_XFDF_TEMPLATE, EXPORT_XFDF_TEMPLATE } from '@/xfdf/commandTemplates';
import { allByName, elementChildren, firstByName, parseXml, type XmlElement } from '@/xfdf/xmlDocument';

/** An element of an XFDF command, with unknown attributes and children. Immutable. */
export interface XfdfElement {
  readonly name: string;
  readonly attributes: Readonly<Record<string, string>>;
  /**
   * Strings are unescaped text, in document order among the elements.
   */
  readonly children: readonly (XfdfElement | string)[];
}

export interface FieldValue {
  name: string;
  value: string;
}

/**
 * Added and modified annotations share one list, so the receiver can't tell which section an
 * annotation came from.
 */
interface ReadCommand {
  annotations: XfdfElement[];
  deletedNames: string[];
  fields: FieldValue[];
}

/** Returns undefined if the text isn't an XFDF command. */
export function readCommand(command: string): ReadCommand | undefined {
  const document = parseXml(command);
  if (document?.documentElement?.localName !== 'xfdf') return undefined;
  // Takes only the direct children of the section, and gives an empty list if the command lacks
  // it.
  const inside = (name: string) => {
    const holder = firstByName(document, name);
    return holder ? elementChildren(holder) : [];
  };
  return {
    annotations: [...inside('add'), ...inside('modify')].map(readElement),
    deletedNames: inside('delete').flatMap((id) => id.textContent || []),
    fields: allByName(document, 'field').flatMap((field) => {
      // A field without a `value` element is skipped, whereas an empty `value` arrives as an empty
      // string and can clear the field.
      const value = firstByName(field, 'value');
      return value ? [{ name: field.getAttribute('name') ?? '', value: value.textContent ?? '' }] : [];
    }),
  };
}

/**
 * Comments and processing instructions are dropped. CDATA becomes ordinary text, which is escaped
 * when written. `nodeName` keeps a namespace prefix, so the element is written under the same
 * name.
 */
function readElement(element: XmlElement): XfdfElement {
  const attributes: Record<string, string> = {};
  for (const { name, value } of Array.from(element.attributes)) attributes[name] = value;
  const children = Array.from(element.childNodes).flatMap((child): (XfdfElement | string)[] => {
    if (child.nodeType === child.ELEMENT_NODE) return [readElement(child as XmlElement)];
    const isText = child.nodeType === child.TEXT_NODE || child.nodeType === child.CDATA_SECTION_NODE;
    return isText && child.nodeValue ? [child.nodeValue] : [];
  });
  return { name: element.nodeName, attributes, children };
}

const references: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/**
 * Replaces all special characters in one pass, so the `&` of a new reference isn't escaped again:
 * `<` becomes `&lt;`, not `&amp;lt;`. Tabs and line breaks are legal in XML and stay.
 */
const escapeText = (text: string) =>
  text
    // biome-ignore lint/suspicious/noControlCharactersInRegex: XML doesn't allow these characters, even escaped.
    .replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g, '')
    .replace(/[&<>"]/g, (character) => references[character]);
// XML parsers replace unescaped line breaks in attributes by spaces.
const escapeAttribute = (text: string) => escapeText(text).replace(/[\n\r\t]/g, (gap) => `&#${gap.charCodeAt(0)};`);

/**
 * Escapes values and text, but not the names of elements and attributes, which must already be
 * valid in XML.
 */
export function writeElement({ name, attributes, children }: XfdfElement): string {
  const head = Object.entries(attributes)
    .map(([key, value]) => ` ${key}="${escapeAttribute(value)}"`)
    .join('');
  if (children.length === 0) return `<${name}${head}/>`;
  const inside = children
    .map((child) => (typeof child === 'string' ? escapeText(child) : writeElement(child)))
    .join('');
  return `<${name}${head}>${inside}</${name}>`;
}

/** The app and the server don't need the appearance, which may be larger than all the rest. */
const isPrivate = (child: XfdfElement | string) => typeof child !== 'string' && child.name === 'appearance';

/**
 * Fills the empty `add` or `modify` element of the template; without elements the template is
 * returned as it is. The author id is left out of the annotation itself and the appearance out of
 * its direct children, while the given elements keep both.
 */
export function writeAnnotations(action: 'add' | 'modify', elements: XfdfElement[]): string {
  const inside = elements
    .map(({ name, attributes: { __trnAuthorID: _own, ...attributes }, children }) =>
      writeElement({ name, attributes, children: children.filter((child) => !isPrivate(child)) }),
    )
    .join('');
  // A function, because `$` has a special meaning in replacement strings.
  return inside
    ? EXPORT_XFDF_TEMPLATE.replace(`<${action}/>`, () => `<${action}>${inside}</${action}>`)
    : EXPORT_XFDF_TEMPLATE;
}

/**
 * The name becomes a text child, so `writeElement` escapes it and any characters may occur in it.
 */
export function writeDeletion(name: string, date: string): string {
  const id = writeElement(makeElement('id', { date }, name));
  return DELETE_XFDF_TEMPLATE.replace('<delete/>', () => `<delete>${id}</delete>`);
}

/**
 * Looks at direct children only and returns the first match.
 */
export function childNamed(element: XfdfElement, name: string): XfdfElement | undefined {
  return element.children.find((child): child is XfdfElement => typeof child !== 'string' && child.name === name);
}

export function childrenNamed(element: XfdfElement, name: string): XfdfElement[] {
  return element.children.filter((child): child is XfdfElement => typeof child !== 'string' && child.name === name);
}

/**
 * Joins the text of all descendants without separators: two paragraphs "a" and "b" give "ab".
 * Accepts undefined, so the result of `childNamed` can be passed on directly.
 */
export function textOf(element: XfdfElement | undefined): string {
  return element?.children.map((child) => (typeof child === 'string' ? child : textOf(child))).join('') ?? '';
}

/**
 * Undefined removes an attribute. A changed one keeps its place, and a new one is normally written
 * last.
 */
export function withAttributes(element: XfdfElement, changes: Record<string, string | undefined>): XfdfElement {
  const attributes = { ...element.attributes };
  for (const [name, value] of Object.entries(changes)) {
    if (value === undefined) delete attributes[name];
    else attributes[name] = value;
  }
  return { ...element, attributes };
}

/** Replaces the child of that name, or appends it. Undefined removes the child. */
export function withChild(element: XfdfElement, name: string, child: XfdfElement | undefined): XfdfElement {
  // The index is that of the first match, so no removed child precedes it and it is also right in
  // `others`. Replacing `b` in a, b, c, b gives index 1 and the others a, c, hence a, new, c.
  const index = element.children.findIndex((own) => typeof own !== 'string' && own.name === name);
  const others = element.children.filter((own) => typeof own === 'string' || own.name !== name);
  if (!child) return { ...element, children: others };
  const children = [...others];
  children.splice(index < 0 ? children.length : Math.min(index, children.length), 0, child);
  return { ...element, children };
}

/**
 * Drops empty strings, as `readElement` does, so an element without text is written as a
 * self-closing one.
 */
export const makeElement = (
  name: string,
  attributes: Record<string, string> = {},
  ...children: (XfdfElement | string)[]
): XfdfElement => ({ name, attributes, children: children.filter((child) => child !== '') });

const customDataName = 'trn-custom-data';

/**
 * Missing, empty or broken data and JSON other than an object all give an empty object, so callers
 * needn't check.
 */
export function customData(element: XfdfElement): Record<string, unknown> {
  try {
    const data: unknown = JSON.parse(childNamed(element, customDataName)?.attributes.bytes || '{}');
    return data !== null && typeof data === 'object' && !Array.isArray(data) ? (data as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

/** Keeps the other keys. Undefined removes a key. */
export function withCustomData(element: XfdfElement, changes: Record<string, unknown>): XfdfElement {
  const data = { ...customData(element), ...changes };
  // Keys set to undefined must really be deleted, or they would still count below and keep an
  // otherwise empty element alive.
  for (const key of Object.keys(changes)) if (changes[key] === undefined) delete data[key];
  const isEmpty = Object.keys(data).length === 0;
  return withChild(
    element,
    customDataName,
    isEmpty ? undefined : makeElement(customDataName, { bytes: JSON.stringify(data) }),
  );
}

/**
 * Lower-cases and trims the flags and drops blank ones, so "Print, HIDDEN," gives `print` and
 * `hidden`.
 */
export function flagsOf(element: XfdfElement): Set<string> {
  const flags = element.attributes.flags?.toLowerCase().split(',') ?? [];
  return new Set(flags.map((flag) => flag.trim()).filter(Boolean));
}

/** Matches any text that contains "hidden", as the rest of the system does. */
export const isHidden = (element: XfdfElement) => /hidden/i.test(element.attributes.flags ?? '');

export function withFlag(element: XfdfElement, flag: string, isSet: boolean): XfdfElement {
  const flags = flagsOf(element);
  const word = flag.toLowerCase();
  // Returns the same object if nothing changes, which also leaves the spelling of its flags alone.
  if (flags.has(word) === isSet) return element;
  flags.delete(word);
  // The flag must come first and with a comma: other clients remove the text "hidden," to show the annotation again.
  const rest = [...flags].join(',');
  const written = isSet ? `${word},${rest}` : rest;
  // An empty list removes the attribute instead of writing an empty one.
  return withAttributes(element, { flags: written || undefined });
}

/**
 * An empty `inreplyto` counts as no reply.
 */
export const isReply = (element: XfdfElement) => Boolean(element.attributes.inreplyto);
