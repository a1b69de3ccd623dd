/*
 * Draws a picture into a box on a PDF page, chosen by keywords in a title. `illustrationFor`
 * returns a function of type `Draw`, which the caller then runs with the document, page, box and
 * title. The drawing functions hash the title with `numberFrom` and derive sizes or colours from
 * the number, so the same title gives the same picture.
 */
import { type PDFDocument, type PDFPage, rgb } from '@cantoo/pdf-lib';
import { numberFrom, paintPng } from './png';

type Colour = [number, number, number];
type Box = { x: number; y: number; width: number; height: number };
/**
 * `photograph` returns a promise and the others finish at once, so the result has to be awaited
 * before the document is saved.
 */
type Draw = (pdf: PDFDocument, page: PDFPage, box: Box, name: string) => Promise<void> | void;

/** Colors of the upper sky, horizon, sun, far hills and near hills. */
const moods: [Colour, Colour, Colour, Colour, Colour][] = [
  [
    [150, 195, 235],
    [220, 232, 240],
    [255, 236, 179],
    [93, 148, 118],
    [46, 97, 80],
  ],
  [
    [245, 176, 135],
    [252, 224, 190],
    [255, 248, 225],
    [158, 96, 110],
    [92, 58, 84],
  ],
  [
    [38, 52, 92],
    [98, 112, 160],
    [238, 240, 250],
    [58, 74, 118],
    [26, 34, 66],
  ],
  [
    [196, 214, 226],
    [236, 240, 242],
    [255, 255, 255],
    [178, 192, 204],
    [128, 146, 162],
  ],
];

/**
 * Part 0 gives `one` and part 1 gives `other`: 150 and 220 at 0.5 make 185. Parts above 1 go
 * beyond `other`.
 */
const blend = (one: Colour, other: Colour, part: number) =>
  one.map((value, index) => value + (other[index] - value) * part) as Colour;

export function landscape(name: string): Uint8Array {
  const number = numberFrom(name);
  const shift = (number % 100) / 16;
  const [top, horizon, sun, far, near] = moods[(number >>> 7) % moods.length];
  const sunX = 0.2 + ((number >>> 12) % 7) / 10;
  // The sky reaches the horizon colour at step 35, where y is 0.7. The far hills start at 0.71 at
  // the lowest, so they hide the later steps, which go beyond that colour.
  const sky = Array.from({ length: 50 }, (_, step) => blend(top, horizon, step / 35));
  const hillAt = (x: number, steepness: number, height: number) => height + Math.sin(x * steepness + shift) * 0.09;
  return paintPng(360, 180, (x, y) => {
    // Here y grows downwards, so points below a hill's edge belong to the hill. The near hills
    // come first because they cover the far ones.
    if (y > hillAt(x, 4, 0.8)) return near;
    if (y > hillAt(x, 7, 0.62)) return far;
    // The image is twice as wide as it is high, so the factor 4, which is 2 squared, makes the sun
    // round.
    return (x - sunX) ** 2 * 4 + (y - 0.28) ** 2 < 0.012 ? sun : sky[Math.floor(y * 50)];
  });
}

const photograph: Draw = async (pdf, page, box, name) => page.drawImage(await pdf.embedPng(landscape(name)), box);

const inks = [rgb(0.18, 0.36, 0.92), rgb(0.1, 0.6, 0.5), rgb(0.93, 0.5, 0.2), rgb(0.6, 0.32, 0.88)];
const paleInk = rgb(0.94, 0.95, 0.98);

const barChart: Draw = (_pdf, page, box, name) => {
  const number = numberFrom(name);
  page.drawRectangle({ ...box, color: paleInk });
  const count = 8;
  // A box 440 wide gives steps of 50 and bars of 34. The box must be wider than 168, or no width
  // is left for the bars.
  const step = (box.width - 40) / count;
  for (let bar = 0; bar < count; bar += 1) {
    // Three bits for each bar give 0 to 7, so bars take from 25% to about 89% of the height
    // between the margins.
    const height = (0.25 + ((number >>> (bar * 3)) % 8) / 11) * (box.height - 40);
    const color = inks[number % inks.length];
    page.drawRectangle({ x: box.x + 28 + bar * step, y: box.y + 20, width: step - 16, height, color });
  }
  page.drawLine({
    start: { x: box.x + 20, y: box.y + 20 },
    end: { x: box.x + box.width - 20, y: box.y + 20 },
    thickness: 1.5,
    color: rgb(0.3, 0.34, 0.44),
  });
};

const floorPlan: Draw = (_pdf, page, box, name) => {
  const number = numberFrom(name);
  const wall = { borderColor: rgb(0.2, 0.24, 0.34), borderWidth: 3, color: rgb(1, 1, 1) };
  page.drawRectangle({ ...box, color: paleInk });
  const [x, y, width, height] = [box.x + 40, box.y + 24, box.width - 80, box.height - 48];
  const split = x + width * (0.35 + (number % 4) / 12);
  const middle = y + height * (0.4 + ((number >>> 4) % 3) / 10);
  page.drawRectangle({ x, y, width, height, ...wall });
  // PDF coordinates grow upwards, so this room is at the top left and the next at the bottom
  // right. Their edges meet at `split` and `middle`, and so also separate the other two rooms.
  page.drawRectangle({ x, y: middle, width: split - x, height: y + height - middle, ...wall });
  page.drawRectangle({ x: split, y, width: x + width - split, height: middle - y, ...wall });
  // Doors: gaps in the walls.
  page.drawRectangle({ x: x + 30, y: middle - 3, width: 34, height: 6, color: rgb(1, 1, 1) });
  // Both doors lead out of the bottom left room. They have to be drawn after the walls to cover
  // them.
  page.drawRectangle({ x: split - 3, y: y + 24, width: 6, height: 34, color: rgb(1, 1, 1) });
};

const seal: Draw = (_pdf, page, box, name) => {
  const color = inks[(numberFrom(name) >>> 3) % inks.length];
  page.drawRectangle({ ...box, color });
  const centre = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  // The scales are radii in points and don't adapt to the box: with its border, the ring needs 128
  // points each way.
  page.drawEllipse({ ...centre, xScale: 62, yScale: 62, borderColor: rgb(1, 1, 1), borderWidth: 4 });
  page.drawEllipse({ ...centre, xScale: 34, yScale: 34, color: rgb(1, 1, 1) });
};

/** Chooses an illustration by keywords in the title. All other titles get a landscape. */
export function illustrationFor(name: string): Draw {
  // The first match wins, and parts of words count: "Kitchen budget" gets a floor plan, and
  // "Border" gets a seal because it contains "order".
  if (/floor|survey|facade|kitchen|window|garden|concept/i.test(name)) return floorPlan;
  if (/report|budget|tax|bill|invoice|costs|statement|inventory|expenses|energy|schedule/i.test(name)) return barChart;
  if (/contract|agreement|lease|policy|letter|certificate|attorney|permission|warranty|order/i.test(name)) return seal;
  return photograph;
}
