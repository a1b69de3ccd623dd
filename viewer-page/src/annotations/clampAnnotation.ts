import type { PageInfo } from '../engine/protocol';
import { farthestOn, truncateText } from './annotationLimits';
import { readNumbers } from './geometry';
import { withAttributes, type XfdfElement } from './XfdfElement';

const maxNumbers = 50_000;
const maxChildren = 5_000;
/** In points: files know no larger page. */
const maxPageSize = 14_400;

/** Each rule gives back the very text where nothing is wrong with it, and nothing where it has no meaning. */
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

const attributeRules: Record<string, Rule> = {
  rect: list,
  coords: list,
  callout: list,
  start: list,
  end: list,
  vertices: list,
  dashes,
  width: size,
  intensity: size,
  rotation: angle,
};

/** For the texts of the elements within. */
const textRules: Partial<Record<string, Rule>> = { gesture: list, vertices: list, contents: truncateText };

function withBoundedChildren(element: XfdfElement, farthest: number): XfdfElement {
  const { name, children } = element;
  const rule = textRules[name];
  const bounded = children
    .slice(0, maxChildren)
    .map((child) =>
      typeof child === 'string' ? (rule?.(child, farthest) ?? child) : withBoundedChildren(child, farthest),
    );
  const isSame = bounded.length === children.length && bounded.every((child, index) => child === children[index]);
  return isSame ? element : { ...element, children: bounded };
}

/**
 * Marks come from anybody who may write into the document, or who made the file. What would keep the page busy for ever
 * is brought into bounds, so that the mark can be seen and removed; the same element where nothing is wrong with it.
 */
export function clampAnnotation(element: XfdfElement, page: PageInfo | undefined): XfdfElement {
  const farthest = page ? farthestOn(page) : maxPageSize;
  const changes = Object.entries(attributeRules).flatMap(([name, rule]) => {
    const text = element.attributes[name];
    const bounded = text && rule(text, farthest);
    return bounded === text ? [] : [[name, bounded]];
  });
  const inside = withBoundedChildren(element, farthest);
  return changes.length === 0 ? inside : withAttributes(inside, Object.fromEntries(changes));
}
