import { DOMParser, type Document, type Element, type Node, XMLSerializer } from '@xmldom/xmldom';

export type { Document as XmlDocument, Element as XmlElement };

// Lesser faults are mended by the parser; a broken document throws whatever this does.
const parser = new DOMParser({ onError: () => {} });
const serializer = new XMLSerializer();

export const domParser = () => parser;

/** Far more than any annotation has. Whoever follows the elements one within the other would run out of stack. */
const MAX_DEPTH = 100;

function isTooDeep(document: Document): boolean {
  let depth = 0;
  let node: Node | null = document.documentElement;
  while (node && depth <= MAX_DEPTH) {
    if (node.firstChild) {
      node = node.firstChild;
      depth++;
      continue;
    }
    while (node && !node.nextSibling) {
      node = node.parentNode;
      depth--;
    }
    node = node?.nextSibling ?? null;
  }
  return depth > MAX_DEPTH;
}

/** A document of the caller's own, to change. Nothing for text that isn't a document, or one that nobody could have meant. */
export function parseXml(text: string | undefined): Document | undefined {
  if (!text) return undefined;
  try {
    const document = parser.parseFromString(text, 'text/xml');
    return isTooDeep(document) ? undefined : document;
  } catch {
    return undefined;
  }
}

/** A command is asked a dozen questions in a row, and an imported list several times over. */
const read = new Map<string, Document | undefined>();
const MAX_READ_CHARACTERS = 1_000_000;
let readCharacters = 0;

/** The same document for the same text, shared by all who ask: only to be read. */
export function readXml(text: string | undefined): Document | undefined {
  if (!text) return undefined;
  if (read.has(text)) return read.get(text);
  if (readCharacters + text.length > MAX_READ_CHARACTERS) {
    read.clear();
    readCharacters = 0;
  }
  const document = parseXml(text);
  read.set(text, document);
  readCharacters += text.length;
  return document;
}

export const serializeXml = (node: Node) => serializer.serializeToString(node);

type Searchable = Document | Element;

/** A copy of the living list, so that callers may move and remove what they find. */
export const allByName = (node: Searchable, name: string): Element[] => Array.from(node.getElementsByTagName(name));

export const firstByName = (node: Searchable, name: string): Element | undefined =>
  node.getElementsByTagName(name)[0] ?? undefined;

export const elementChildren = (node: Element): Element[] =>
  Array.from(node.childNodes).filter((child): child is Element => child.nodeType === child.ELEMENT_NODE);

export const removeNode = (node: Node) => node.parentNode?.removeChild(node);

/** A new element at the end of `parent`, in the namespace of the document around it. */
export function appendElement(parent: Element, name: string, text?: string): Element {
  const document = parent.ownerDocument as Document;
  const element = document.createElementNS(document.documentElement?.namespaceURI ?? null, name);
  if (text !== undefined) element.appendChild(document.createTextNode(text));
  parent.appendChild(element);
  return element;
}
