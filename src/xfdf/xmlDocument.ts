import { DOMParser, type Document, type Element, type Node, ParseError, XMLSerializer } from '@xmldom/xmldom';

export type { Document as XmlDocument, Element as XmlElement };

/** Far more than any annotation has. Parsing takes quadratic time in both, and recursion could overflow the stack. */
const MAX_DEPTH = 100;
const MAX_ATTRIBUTES = 1000;

type StartedElement = [namespace: string, localName: string, name: string, attributes: { length: number }];

interface ContentHandler {
  startElement(...element: StartedElement): void;
  endElement(...element: unknown[]): void;
}

const { domHandler: DomHandler } = new DOMParser() as unknown as {
  domHandler: new (options: object) => ContentHandler;
};

class LimitedHandler extends DomHandler {
  private depth = 0;

  startElement(...element: StartedElement) {
    this.depth += 1;
    if (this.depth > MAX_DEPTH || element[3].length > MAX_ATTRIBUTES) throw new ParseError('Too complex');
    super.startElement(...element);
  }

  endElement(...element: unknown[]) {
    this.depth -= 1;
    super.endElement(...element);
  }
}

// The parser corrects minor errors. It throws on broken documents despite this handler.
const parser = new DOMParser({ onError: () => {}, domHandler: LimitedHandler });
const serializer = new XMLSerializer();

export const domParser = () => parser;

/** Returns a new document, which the caller can modify. Returns undefined if the text is invalid or too complex. */
export function parseXml(text: string | undefined): Document | undefined {
  if (!text) return undefined;
  try {
    return parser.parseFromString(text, 'text/xml');
  } catch {
    return undefined;
  }
}

/** Cache, because the same command is read many times in a row. */
const read = new Map<string, Document | undefined>();
const MAX_READ_CHARACTERS = 1_000_000;
let readCharacters = 0;

/** Returns a cached document that all callers share. Don't modify it. */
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

export const serializeXml = (node: Node, isIncluded?: (node: Node) => boolean) =>
  serializer.serializeToString(node, isIncluded && ((each) => (isIncluded(each) ? each : null)));

type Searchable = Document | Element;

/** Returns an array, because the live collection changes when callers move or remove elements. */
export const allByName = (node: Searchable, name: string): Element[] => Array.from(node.getElementsByTagName(name));

export const firstByName = (node: Searchable, name: string): Element | undefined =>
  node.getElementsByTagName(name)[0] ?? undefined;

export const elementChildren = (node: Element): Element[] =>
  Array.from(node.childNodes).filter((child): child is Element => child.nodeType === child.ELEMENT_NODE);

export const removeNode = (node: Node) => node.parentNode?.removeChild(node);

/** Appends a new element in the document's namespace. */
export function appendElement(parent: Element, name: string, text?: string): Element {
  const document = parent.ownerDocument as Document;
  const element = document.createElementNS(document.documentElement?.namespaceURI ?? null, name);
  if (text !== undefined) element.appendChild(document.createTextNode(text));
  parent.appendChild(element);
  return element;
}
