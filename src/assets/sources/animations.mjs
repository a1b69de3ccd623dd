// Generates the three loading animations. Run it after a change: node src/assets/sources/animations.mjs
import { writeFileSync } from 'node:fs';

/**
 * Ends with a slash, so paths can be appended directly.
 */
const root = new URL('../../../', import.meta.url).pathname;
/**
 * Lottie wants channels from 0 to 1, then alpha: `#f2385a` becomes about [0.95, 0.22, 0.35, 1].
 */
const rgb = (hex) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255).concat(1);
const still = (k) => ({ a: 0, k });
/**
 * These handles make a value leave one key frame slowly and arrive slowly at the next. The last
 * key frame has no successor, so `moving` leaves them out there.
 */
const ease = { i: { x: [0.4], y: [1] }, o: { x: [0.6], y: [0] } };
/** Key frames from [frame, value] pairs, eased in between. */
const moving = (steps) => ({
  a: 1,
  k: steps.map(([t, value], index) => ({ t, s: [value].flat(), ...(index < steps.length - 1 ? ease : {}) })),
});

const transform = { p: still([0, 0]), a: still([0, 0]), s: still([100, 100]), r: still(0), o: still(100) };
const group = (...items) => ({ ty: 'gr', it: [...items, { ty: 'tr', ...transform }] });
const circle = (size) => ({ ty: 'el', p: still([0, 0]), s: still([size, size]) });
const fill = (hex) => ({ ty: 'fl', c: still(rgb(hex)), o: still(100) });
const stroke = (hex, width) => ({ ty: 'st', c: still(rgb(hex)), o: still(100), w: still(width), lc: 2, lj: 2 });

/**
 * Places the shapes' origin at the centre of the 96 × 96 picture. Entries in `transform` replace
 * single defaults, so a layer can turn or move and keep the rest.
 */
function layer(index, shapes, transform = {}) {
  return {
    ddd: 0,
    ind: index,
    ty: 4,
    sr: 1,
    ks: {
      p: still([48, 48, 0]),
      a: still([0, 0, 0]),
      s: still([100, 100, 100]),
      r: still(0),
      o: still(100),
      ...transform,
    },
    ip: 0,
    op: 60,
    st: 0,
    shapes,
  };
}

/**
 * 60 frames at 60 per second make a loop of one second. Layers must end as they begin, or the loop
 * jumps.
 */
const animation = (name, layers) => ({
  v: '5.9.0',
  fr: 60,
  ip: 0,
  op: 60,
  w: 96,
  h: 96,
  nm: name,
  ddd: 0,
  assets: [],
  layers,
});

/**
 * Trims the circle to a range in percent before the stroke is drawn: 0 to 28 leaves about 101
 * degrees.
 */
const arc = (hex, from, to) =>
  group(circle(68), { ty: 'tm', s: still(from), e: still(to), o: still(0), m: 1 }, stroke(hex, 9));
/**
 * Straight handles keep the speed constant, and 360 degrees looks like 0, so the restart is
 * invisible.
 */
const turning = {
  a: 1,
  k: [
    { t: 0, s: [0], i: { x: [1], y: [1] }, o: { x: [0], y: [0] } },
    { t: 60, s: [360] },
  ],
};

/**
 * Lottie draws the first layer on top, so the arc runs over the pale ring.
 */
const loading = animation('loading', [
  layer(1, [arc('#f2385a', 0, 28)], { r: turning }),
  layer(2, [group(circle(68), stroke('#f1f5f8', 9))]),
]);

/** Three dots that rise one after the other. */
const dots = animation(
  'tavix-loading',
  ['#f2385a', '#ff758e', '#8edef4'].map((color, index) => {
    // The centres are 22, 48 and 74, symmetrical in the width of 96.
    const x = 22 + index * 26;
    // Delays of 0, 8 and 16 frames let the last dot land at frame 48, before the loop ends at 60.
    const start = index * 8;
    return layer(index + 1, [group(circle(17), fill(color))], {
      p: moving([
        [0, [x, 54, 0]],
        [start + 1, [x, 54, 0]],
        [start + 16, [x, 34, 0]],
        [start + 32, [x, 54, 0]],
        [60, [x, 54, 0]],
      ]),
    });
  }),
);

/** Two halves of a ring that chase each other around a beating centre. */
const sync = animation('tavix-zurava-loading', [
  layer(1, [group(circle(24), fill('#f2385a'))], {
    s: moving([
      [0, [80, 80, 100]],
      [30, [108, 108, 100]],
      [60, [80, 80, 100]],
    ]),
  }),
  layer(2, [arc('#67a4ba', 0, 36)], { r: turning }),
  layer(3, [arc('#8edef4', 50, 86)], { r: turning }),
]);

for (const one of [loading, dots, sync]) {
  writeFileSync(`${root}src/assets/animations/${one.nm}.json`, `${JSON.stringify(one)}\n`);
}
