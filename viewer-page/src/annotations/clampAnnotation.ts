import type { PageInfo } from '../engine/protocol';
import { farthestOn, maxCharacters, maxPageSize, truncateText } from './annotationLimits';
import { readNumbers } from './geometry';
import type { XfdfElement } from './XfdfElement';

const maxNumbers = 50_000;
const maxChildren = 5_000;
const maxAttributes = 1_000;

/** Each rule returns the same text if nothing is wrong with it, and undefined if it makes no sense. */
type Rule = (text: string, farthest: number) => string | undefined;

const within = (least: number, number: number, most: number) => Math.min(most, Math.max(least, number));

const list: Rule = (text, farthest) => {
  const numbers = readNumbers(text);
  const isFine = numbers.length <= maxNumbers && numbers.every((number) => Math.abs(number) <= farthest);
  return isFine
    ? text
    : numbers
        .slice(0, maxNumbers)
        .map((number) => within(-farthest, number, farthest))
        .join(',');
};

const size: Rule = (text, farthest) => {
  const number = Number.parseFloat(text);
  if (!Number.isFinite(number)) return undefined;
  return number >= 0 && number <= farthest ? text : String(within(0, number, farthest));
};

/** On average, in points: shorter ones look like a line, but are drawn one by one. */
const minDashLength = 0.25;

const dashes: Rule = (text, farthest) => {
  const lengths = readNumbers(text);
  const whole = lengths.reduce((sum, length) => sum + length, 0);
  return whole < minDashLength * lengths.length ? undefined : list(text, farthest);
};

const angle: Rule = (text) => (Number.isFinite(Number.parseFloat(text)) ? text : undefined);

/** A part of it would be worth nothing. */
const whole =
  (maxLength: number): Rule =>
  (text) =>
    text.length <= maxLength ? text : undefined;

/** Others refer to the annotation by it. */
const name: Rule = (text) => text;

/** By the attribute that holds the text, or the element around it. All others are truncated. */
const rules = new Map<string, Rule>(
  Object.entries({
    name,
    inreplyto: name,
    rect: list,
    coords: list,
    callout: list,
    start: list,
    end: list,
    vertices: list,
    gesture: list,
    dashes,
    width: size,
    intensity: size,
    rotation: angle,
    bytes: whole(10 * maxCharacters),
    imagedata: whole(200 * maxCharacters),
  }),
);

function clampElement(element: XfdfElement, farthest: number): XfdfElement {
  const clampText = (name: string, text: string) => (text ? (rules.get(name) ?? truncateText)(text, farthest) : text);
  const given = Object.entries(element.attributes);
  const attributes = given.slice(0, maxAttributes).flatMap(([name, text]): [string, string][] => {
    const clamped = clampText(name, text);
    return clamped === undefined ? [] : [[name, clamped]];
  });
  const children = element.children
    .slice(0, maxChildren)
    .map((child) =>
      typeof child === 'string' ? (clampText(element.name, child) ?? '') : clampElement(child, farthest),
    );
  const isSame =
    attributes.length === given.length &&
    attributes.every(([, text], index) => text === given[index][1]) &&
    children.length === element.children.length &&
    children.every((child, index) => child === element.children[index]);
  return isSame ? element : { ...element, attributes: Object.fromEntries(attributes), children };
}

/**
 * Marks come from anybody who may write into the document, or who made the file. What would keep the page busy for ever
 * is limited, so that the mark can be seen and removed. Returns the same element if nothing is wrong with it.
 */
export const clampAnnotation = (element: XfdfElement, page: PageInfo | undefined): XfdfElement =>
  clampElement(element, page ? farthestOn(page) : maxPageSize);
