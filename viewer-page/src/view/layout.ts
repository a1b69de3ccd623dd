import type { PageInfo } from '../engine/protocol';

/** Position of a page on the sheet, in CSS pixels at zoom 1. */
export interface PagePosition {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface Sheet {
  width: number;
  height: number;
  positions: PagePosition[];
}

const gap = 10;
const maxReadableWidth = 920;
const pointsOfCommonPage = 595;

export function rotatedSize({ width, height, turns }: PageInfo) {
  return turns % 2 ? { width: height, height: width } : { width, height };
}

/** Fits every page to the width, so that one large page doesn't shrink the others. Wide screens limit the scale. */
export function layOutPages(pages: readonly PageInfo[], room: { width: number; height: number }): Sheet {
  const maxScale = maxReadableWidth / pointsOfCommonPage;
  const margin = room.width > maxReadableWidth ? gap : 0;
  const available = Math.max(50, room.width - 2 * margin);
  let top = gap;
  const positions = pages.map((page) => {
    const size = rotatedSize(page);
    const scale = Math.min(available / size.width, maxScale);
    const position = {
      left: margin + (available - size.width * scale) / 2,
      top,
      width: size.width * scale,
      height: size.height * scale,
    };
    top += position.height + gap;
    return position;
  });
  return { width: room.width, height: top, positions };
}

/** Returns the first and last index of the pages in the range. If there are none, the last is less than the first. */
export function pagesBetween(positions: PagePosition[], from: number, to: number): [number, number] {
  const first = lowerBound(positions.length, (index) => positions[index].top + positions[index].height > from);
  const after = lowerBound(positions.length, (index) => positions[index].top >= to);
  return [first, after - 1];
}

function lowerBound(length: number, isReached: (index: number) => boolean) {
  let low = 0;
  let high = length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (isReached(middle)) high = middle;
    else low = middle + 1;
  }
  return low;
}
