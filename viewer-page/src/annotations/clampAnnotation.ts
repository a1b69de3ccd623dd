import type { PageInfo } from '../engine/protocol';
import { farthestOn, maxCharacters, maxPageSize, truncateText } from './annotationLimits';
import { readNumbers } from './geometry';
import type { XfdfElement } from './XfdfElement';

const maxNumbers = 50_000;
const maxChildren = 5_000;
const maxAttributes = 1_000;

/** Returns the same text if it is valid, and undefined if it is unusable. */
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

/** Average in points. Shorter dashes look like a solid line, but are rendered one by one. */
const minDashLength = 0.25;

const dashes: Rule = (text, farthest) => {
  const lengths = readNumbers(text);
  const whole = lengths.reduce((sum, length) => sum + length, 0);
  return whole < minDashLength * lengths.length ? undefined : list(text, farthest);
};

const angle: Rule = (text) => (Number.isFinite(Number.parseFloat(text)) ? text : undefined);

/** Rejects long texts, because a truncated one would be useless. */
const whole =
  (maxLength: number): Rule =>
  (text) =>
    text.length <= maxLength ? text : undefined;

/** Never truncated, because replies refer to the annotation by its name. */
const name: Rule = (text) => text;

/** By the name of the attribute, or of the element around a text. All other texts are truncated. */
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
 * Annotations can come from any user or file. Limits values that would block the viewer, so that the user can still see
 * the annotation and delete it. Returns the same element if all values are valid.
 */
export const clampAnnotation = (element: XfdfElement, page: PageInfo | undefined): XfdfElement =>
  clampElement(element, page ? farthestOn(page) : maxPageSize);
