import { apply, type Box, boxAround, type Matrix, type Point } from '../view/pageSpace';
import { withAttributes, type XfdfElement } from './XfdfElement';

/** Counterclockwise quarter turns. On a rotated page, new texts and images are rotated so that they appear upright. */
export type Rotation = 0 | 1 | 2 | 3;

export function rotationOf({ attributes }: XfdfElement): Rotation {
  const turns = Math.round((Number(attributes.rotation) || 0) / 90);
  return (((turns % 4) + 4) % 4) as Rotation;
}

export const withRotation = (element: XfdfElement, rotation: Rotation) =>
  rotation ? withAttributes(element, { rotation: String(rotation * 90) }) : element;

/** Maps coordinates within an upright annotation, starting at its upper left corner and pointing down, to the page. */
export function uprightMatrix([left, bottom, right, top]: Box, rotation: Rotation): Matrix {
  switch (rotation) {
    case 0:
      return [1, 0, 0, -1, left, top];
    case 1:
      return [0, 1, 1, 0, left, bottom];
    case 2:
      return [-1, 0, 0, 1, right, bottom];
    case 3:
      return [0, -1, -1, 0, right, top];
  }
}

export function uprightSize([left, bottom, right, top]: Box, rotation: Rotation) {
  const [width, height] = [right - left, top - bottom];
  return rotation % 2 ? { width: height, height: width } : { width, height };
}

/** Returns the box of an upright annotation on the page. Its upper left corner is at `corner`. */
export function uprightBox(corner: Point, width: number, height: number, rotation: Rotation): Box {
  const [a, b, c, d] = uprightMatrix([0, 0, 0, 0], rotation);
  return boxAround([corner, apply([a, b, c, d, corner.x, corner.y], { x: width, y: height })]);
}

export const uprightCorner = (box: Box, rotation: Rotation): Point =>
  apply(uprightMatrix(box, rotation), { x: 0, y: 0 });
