/*
 * Paints a simple avatar from a name. The hash of the name selects the colours and the hair
 * length, and `paintPng` then asks for the colour of each point. The first test that a point
 * passes decides its colour, so shapes in front have to be tested before those behind them.
 */
import { numberFrom, paintPng } from './png';

type Colour = [number, number, number];
const backgrounds: Colour[] = [
  [174, 203, 250],
  [197, 225, 190],
  [250, 214, 165],
  [226, 190, 231],
  [178, 223, 219],
  [245, 183, 177],
];
const skins: Colour[] = [
  [244, 208, 177],
  [224, 172, 132],
  [176, 120, 84],
  [122, 79, 53],
];
const hairs: Colour[] = [
  [52, 42, 38],
  [120, 76, 40],
  [196, 148, 80],
  [150, 150, 155],
];

/**
 * `width` and `height` are measured from the centre: a face with 0.17 around 0.5 spans x from 0.33
 * to 0.67.
 */
const isWithin = (x: number, y: number, centreX: number, centreY: number, width: number, height: number) =>
  ((x - centreX) / width) ** 2 + ((y - centreY) / height) ** 2 < 1;

/** Creates an avatar, always the same for the same name. */
export function portrait(name: string): Uint8Array {
  const number = numberFrom(name);
  const background = backgrounds[number % backgrounds.length];
  const skin = skins[(number >>> 4) % skins.length];
  const hair = hairs[(number >>> 8) % hairs.length];
  const shirt = backgrounds[(number >>> 12) % backgrounds.length].map((part) => part * 0.55) as Colour;
  const hairLength = 0.3 + ((number >>> 16) % 3) * 0.1;
  return paintPng(160, 160, (x, y) => {
    const isFace = isWithin(x, y, 0.5, 0.45, 0.17, 0.21);
    // The hairline is highest at x = 0.56 and gets lower to both sides, like a parting.
    if (isFace && y > 0.33 + Math.abs(x - 0.56) * 0.16) return skin;
    if (isWithin(x, y, 0.5, 0.41, 0.21, 0.24) && y < 0.15 + hairLength) return hair;
    // The neck reaches down to 0.74 and the shirt begins at 0.7, so testing the neck first leaves
    // a neckline.
    if (isFace || (Math.abs(x - 0.5) < 0.07 && y > 0.6 && y < 0.74)) return skin;
    return isWithin(x, y, 0.5, 1.02, 0.36, 0.32) ? shirt : background;
  });
}
