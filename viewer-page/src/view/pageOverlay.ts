import type { PageInfo } from '../engine/protocol';
import { rotatedSize } from './layout';
import type { PageView } from './PageView';
import { applyToBox, type Box, pageToView } from './pageSpace';

/** Returns the CSS position of a box, in percent, so that it is right at every zoom. */
export function positionOnPage(page: PageInfo, box: Box) {
  const { width, height } = rotatedSize(page);
  const [left, top, right, bottom] = applyToBox(pageToView(page), box);
  const share = (length: number, whole: number) => `${(length / whole) * 100}%`;
  return {
    left: share(left, width),
    top: share(top, height),
    width: share(right - left, width),
    height: share(bottom - top, height),
  };
}

/** Shows boxes over the page, and removes earlier ones with the same class. */
export function overlayBoxes(
  { element: holder, page }: PageView,
  className: string,
  boxes: { box: Box; className?: string }[],
): HTMLElement[] {
  holder.querySelector(`.${className}`)?.remove();
  if (boxes.length === 0) return [];
  const layer = document.createElement('div');
  layer.className = className;
  const elements = boxes.map(({ box, className: ownClass = '' }) => {
    const element = document.createElement('div');
    element.className = ownClass;
    Object.assign(element.style, positionOnPage(page, box));
    return element;
  });
  layer.append(...elements);
  holder.append(layer);
  return elements;
}
