// Generates all images of the app and imageAssets.ts. Needs Chromium on the PATH or in CHROMIUM.
// Run it after changing an image: node src/assets/sources/pictures.mjs [KEY …]
import { execSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from '@playwright/test';

const root = new URL('../../../', import.meta.url).pathname;

/**
 * The default outline of two-coloured icons.
 */
const ink = '#233f52';
/**
 * The three palettes share their tone names, so one tone gives a scene its pale cloud, its
 * stronger shadow and its accents. A new tone needs an entry in each of them. `red` exists only in
 * `solid`, so it can colour a badge but not a scene.
 */
const tints = { blue: '#e5f9ff', pink: '#ffebef', green: '#e0ffee', yellow: '#fff1cc', grey: '#f1f5f8' };
const deep = { blue: '#b2ecfc', pink: '#faafbd', green: '#a6eac4', yellow: '#ffd98a', grey: '#dae4ec' };
const solid = {
  blue: '#67a4ba',
  pink: '#f2385a',
  green: '#1da38e',
  yellow: '#f2be38',
  grey: '#819db0',
  red: '#f94857',
};

/**
 * Returns the path elements of an icon as strings, so that callers can colour them and place them
 * in a larger drawing. Other elements of the source file are dropped. An unknown icon or weight
 * throws, because its file can't be read.
 */
function paths(icon, weight) {
  const file = weight === 'regular' ? icon : `${icon}-${weight}`;
  const svg = readFileSync(join(root, `node_modules/@phosphor-icons/core/assets/${weight}/${file}.svg`), 'utf8');
  // The pattern matches opening tags only. The first replacement makes both spellings end alike,
  // and the second closes each tag itself, so a separate closing tag isn't missed.
  return [...svg.matchAll(/<path [^>]*>/g)].map(([path]) => path.replace('/>', '>').replace('>', '/>'));
}

/** An icon whose fill and outline have different colours. */
function object(icon, x, y, size, body, line = ink, turn = 0) {
  // A duotone icon marks its area with an opacity of 0.2. Replacing that with a fill makes the
  // area opaque, so the cloud doesn't shine through. The other paths are the outline and get the
  // line colour.
  const drawn = paths(icon, 'duotone').map((path) =>
    path.includes('opacity="0.2"')
      ? path.replace('opacity="0.2"', `fill="${body}"`)
      : path.replace('<path', `<path fill="${line}"`),
  );
  // SVG applies the transforms from right to left: scale from the icon's grid of 256, turn around
  // the centre, then move. `x` and `y` are therefore the centre, not the corner: a size of 250 at
  // (240, 226) starts at (115, 101).
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) rotate(${turn} ${size / 2} ${size / 2}) scale(${size / 256})">${drawn.join('')}</g>`;
}

/**
 * An icon in one colour, centred on `x` and `y` like `object`. The colour is set on the group, and
 * the paths inherit it.
 */
function flat(icon, x, y, size, color, weight = 'fill') {
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 256})" fill="${color}">${paths(icon, weight).join('')}</g>`;
}

/**
 * `size` is the diameter of the coloured disc. A white rim of 7 units sets it off from the picture
 * behind: a size of 76 gives radii of 45 and 38, and an icon about 46 wide.
 */
function badge(icon, x, y, size, color) {
  return `<circle cx="${x}" cy="${y}" r="${size / 2 + 7}" fill="#fff"/><circle cx="${x}" cy="${y}" r="${size / 2}" fill="${color}"/>${flat(icon, x, y, size * 0.6, '#fff', 'bold')}`;
}

/**
 * Outlines for the canvas of 480 × 440 that `scene` uses. They don't scale with other sizes.
 */
const clouds = {
  a: 'M86 196C58 116 134 52 214 66c62 10 96-30 152 14 58 46 66 134 32 200-32 62-108 92-184 86C146 360 108 260 86 196Z',
  b: 'M70 236C66 150 122 80 206 70c92-10 196 24 212 122 14 88-40 166-136 176C180 378 74 336 70 236Z',
};

/**
 * Small ornaments around the cloud. Their positions are fixed for the canvas of `scene` and keep
 * to its edges, away from the large icon in the middle.
 */
function sparkles(tone) {
  const color = deep[tone];
  return `<circle cx="92" cy="116" r="9" fill="none" stroke="${color}" stroke-width="6"/>
    <path d="M404 102v26M391 115h26" stroke="${solid[tone]}" stroke-width="6" stroke-linecap="round"/>
    <circle cx="424" cy="300" r="7" fill="${color}"/><circle cx="64" cy="300" r="5" fill="${solid[tone]}"/>
    <path d="M112 366v18M103 375h18" stroke="${color}" stroke-width="5" stroke-linecap="round"/>`;
}

/** Illustration with a large icon on a cloud, and up to two badges. */
function scene(tone, main, extras = [], { cloud = 'a', body = '#fff', size = 250 } = {}) {
  // Each extra is an icon, a colour and optionally a position, which is `right` if left out. Two
  // extras need different positions, or the second covers the first.
  const things = extras.map(([icon, color, position = 'right']) => {
    // The centres of the badges, around the lower or upper edge of the main icon. A position that
    // isn't listed here throws.
    const [x, y] = { right: [340, 316], left: [142, 312], top: [342, 140], low: [240, 344] }[position];
    // Accepts a tone name or any SVG colour: `pink` becomes `#f2385a`, while a hex value passes
    // through.
    return badge(icon, x, y, 76, solid[color] ?? color);
  });
  // Later elements cover earlier ones, so the order is cloud, shadow, ornaments, main icon and
  // badges.
  return {
    width: 480,
    height: 440,
    svg: `<path d="${clouds[cloud]}" fill="${tints[tone]}"/><ellipse cx="240" cy="384" rx="118" ry="12" fill="${deep[tone]}" opacity=".55"/>${sparkles(tone)}${object(main, 240, 226, size, body)}${things.join('')}`,
  };
}

/**
 * `size` only changes the canvas and doesn't scale the drawing. The callers draw for the default
 * of 192, with the centre at 96.
 */
const square = (svg, size = 192) => ({ width: size, height: size, svg });
/**
 * Unlike `scene`, this takes colour values and not tone names, because they go into the SVG
 * unchanged.
 */
const toast = (icon, color, tint) =>
  square(
    `<circle cx="96" cy="96" r="92" fill="${tint}"/><circle cx="96" cy="96" r="66" fill="${color}"/>${flat(icon, 96, 96, 78, '#fff', 'bold')}`,
  );
/**
 * A brown outline replaces the default, which suits the yellow and orange faces better than the
 * dark blue.
 */
const face = (icon, body) => square(object(icon, 96, 96, 190, body, '#5b4310'));
/**
 * The background fills the whole square, corners included, so the picture has no transparent
 * parts.
 */
const person = (tone, icon) =>
  square(`<rect width="192" height="192" fill="${deep[tone]}"/>${flat(icon, 96, 100, 116, '#fff')}`);

/** A sheet of paper with a folded corner, as wide as a thumbnail. */
function sheet(inner) {
  // The paper covers 44 to 200 across and 40 to 272 down. `inner` is drawn last and isn't clipped,
  // so it has to stay within these bounds.
  return {
    width: 240,
    height: 312,
    svg: `<rect width="240" height="312" fill="#f1f5f8"/><path d="M44 40h112l44 44v188H44z" fill="#fff" stroke="#dae4ec" stroke-width="3" stroke-linejoin="round"/><path d="M156 40v44h44" fill="#f1f5f8" stroke="#dae4ec" stroke-width="3" stroke-linejoin="round"/>${inner}`,
  };
}
/**
 * Grey bars in place of text. The last one is shorter, like the end of a paragraph.
 */
const lines = [118, 140, 162, 184]
  .map((y, index) => `<rect x="66" y="${y}" width="${index === 3 ? 62 : 108}" height="8" rx="4" fill="#dae4ec"/>`)
  .join('');
/**
 * The box has a fixed width of 78 and doesn't grow with the text, so only a few letters fit. 105
 * is its middle: 66 + 39. It starts at 216, below the last bar of `lines`, which ends at 192.
 */
const label = (text, color) =>
  `<rect x="66" y="216" width="78" height="34" rx="8" fill="${color}"/><text x="105" y="240" font-family="Jakarta" font-weight="700" font-size="20" fill="#fff" text-anchor="middle">${text}</text>`;

/** The logo: a page whose corner turns into a spark. */
const logo = (x, y, size) => `<g transform="translate(${x} ${y}) scale(${size / 192})">
  <defs><linearGradient id="logo" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#ff758e"/><stop offset="1" stop-color="#ce2846"/></linearGradient></defs>
  <rect x="8" y="8" width="176" height="176" rx="48" fill="url(#logo)"/>
  <path d="M52 62h88v24H109v60H83V86H52z" fill="#fff"/><path d="M140 108l7 19 19 7-19 7-7 19-7-19-19-7 19-7z" fill="#ffd4dc"/></g>`;

/**
 * The back with its tab comes first, then the front covers its lower part. Drawn for a canvas of
 * 192.
 */
const folderShape = (color, front) =>
  `<path d="M20 52a14 14 0 0 1 14-14h40l18 20h66a14 14 0 0 1 14 14v14H20z" fill="${color}"/><rect x="20" y="70" width="152" height="88" rx="14" fill="${front}"/>`;

/**
 * `things` is SVG markup that lies over the gradient. The gradient's id must differ from the one
 * in `logo`, because ids count for the whole page. Different banners can share it, because each
 * picture gets the page to itself.
 */
const banner = (width, height, from, to, things) => ({
  width,
  height,
  svg: `<defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><rect width="${width}" height="${height}" fill="url(#g)"/>${things}`,
});

/**
 * Each entry has a width, a height and the inner SVG. Its key becomes the name in `ImageAssets`,
 * the argument on the command line and, by default, the file name. The drawings are built right
 * here, so a misspelt icon stops the script before the browser starts, even if only other pictures
 * were asked for.
 */
const pictures = {
  SENT: scene('green', 'paper-plane-tilt', [['check', 'green']]),
  LOGO_DROPBOX: square(flat('dropbox-logo', 96, 96, 184, '#007ee5')),
  LOGO_GOOGLE_DRIVE: square(object('google-drive-logo', 96, 96, 184, '#ffe28a', '#2f7d4f')),
  LOGO_GOOGLE: square(flat('google-logo', 96, 96, 176, '#4285f4', 'bold')),
  LOGO_GOOGLE_2: square(
    `<circle cx="96" cy="96" r="92" fill="#fff"/>${flat('google-logo', 96, 96, 128, '#4285f4', 'bold')}`,
  ),
  FILE_NOT_FOUND: scene('blue', 'file-magnifying-glass', [['x', 'pink']]),
  // Looks like the upload button.
  UPLOAD_BUTTON: square(
    `<circle cx="96" cy="96" r="92" fill="${solid.pink}"/>${flat('upload-simple', 96, 96, 100, '#fff', 'regular')}`,
  ),
  THUMBNAIL_PDF: sheet(lines + label('PDF', '#f2385a')),
  OPS: scene('pink', 'warning-circle', [], { cloud: 'b' }),
  TAVIX_SYMBOL: square(logo(0, 0, 192)),
  FOLDER: square(folderShape('#67a4ba', '#8edef4')),
  IMAGE_THUMBNAIL: sheet(object('image-square', 120, 166, 120, tints.blue, '#67a4ba')),
  SEARCH_DOCUMENT: scene('blue', 'magnifying-glass', [['file-text', 'blue', 'left']]),
  SEARCH_NO_RESULT: scene('grey', 'magnifying-glass', [['question', 'pink']]),
  EMPTY_DATA: scene('grey', 'tray', [], { cloud: 'b' }),
  EMPTY_DOCS: scene('blue', 'files', [['plus', 'pink']]),
  EMPTY_BOX: scene('yellow', 'package', [], { cloud: 'b' }),
  TOAST_WARNING: toast('warning', solid.yellow, tints.yellow),
  IC_REQUEST_PERMISSION: scene('yellow', 'lock-key', [['hand', 'yellow']]),
  TOAST_ERROR: toast('x', solid.red, '#ffe9e5'),
  TOAST_INFO: toast('info', '#4692fc', '#edf3ff'),
  DEFAULT_ORGANIZATION: person('blue', 'buildings'),
  DEFAULT_TEAM: person('green', 'users-three'),
  NOT_FOUND_ERROR: scene('pink', 'compass', [['question', 'pink']], { cloud: 'b' }),
  CONGRATULATION: scene('yellow', 'confetti', [['heart', 'pink']]),
  DOCUMENT_BLOCKED: scene('pink', 'file-lock', [['prohibit', 'red']]),
  FEATURE_NOT_AVAILABLE: scene('grey', 'puzzle-piece', [['minus', 'grey']]),
  LOGO_WITH_NAME: {
    width: 560,
    height: 192,
    svg: `${logo(0, 0, 192)}<text x="226" y="136" font-family="Jakarta" font-weight="700" font-size="118" letter-spacing="-3" fill="#102d42">Tavix</text>`,
  },
  UPDATE_REQUIRED: scene('blue', 'rocket-launch', [['arrow-up', 'pink']]),
  BG_GRADIENT_FORCE_UPDATE: banner(
    375,
    812,
    '#f4fcff',
    '#ffebef',
    `<circle cx="330" cy="120" r="150" fill="#d4f5ff" opacity=".6"/><circle cx="20" cy="700" r="190" fill="#fcd7de" opacity=".5"/>`,
  ),
  CREATE_ZURAVA_SUCCESS: scene('green', 'buildings', [['check', 'green']]),
  JOIN_ZURAVA_SUCCESS: scene('green', 'handshake', [['check', 'green']]),
  REQUEST_ZURAVA_SUCCESS: scene('blue', 'envelope-simple-open', [['paper-plane-tilt', 'blue']]),
  EMPTY_NOTIFICATION: scene('blue', 'bell-z', [], { cloud: 'b' }),
  DOCUMENT_THUMBNAIL: sheet(lines),
  UNAUTHORIZATION_ZURAVA: scene('pink', 'buildings', [['lock-simple', 'pink']]),
  DEFAULT_USER: person('grey', 'user'),
  AUTO_SYNC: scene('green', 'cloud', [['arrows-clockwise', 'green', 'low']]),
  GUEST_USER: person('yellow', 'user'),
  EMPTY_THUMBNAIL_PDF: sheet(object('file-pdf', 120, 166, 116, tints.pink, '#ff758e')),
  NEW_FOLDER: square(`${folderShape('#ff758e', '#faafbd')}${badge('plus', 96, 114, 44, '#f2385a')}`),
  IC_BELL_NOTIFY: square(
    `<circle cx="96" cy="96" r="92" fill="${tints.pink}"/>${object('bell-ringing', 96, 96, 124, '#fff', solid.pink)}`,
  ),
  DECOR_NEW_VERSION: scene('pink', 'gift', [['sparkle', 'yellow', 'top']]),
  EXPIRED_LINK: scene('grey', 'link-break', [['clock', 'pink']]),
  NOT_FOUND: scene('blue', 'map-trifold', [['question', 'pink']]),
  INTERNAL_ERROR: scene('yellow', 'plugs', [['lightning', 'yellow']]),
  FEEDBACK_BANNER: banner(
    750,
    320,
    '#d4f5ff',
    '#fcd7de',
    `${object('chat-circle-dots', 300, 160, 190, '#fff')}${object('chat-circle-text', 460, 180, 150, tints.yellow)}${flat('star', 600, 90, 44, solid.yellow)}${flat('heart', 150, 220, 40, solid.pink)}`,
  ),
  VERY_BAD: face('smiley-angry', '#ff9696'),
  BAD: face('smiley-sad', '#ffc38a'),
  NOT_BAD: face('smiley-meh', '#ffe08a'),
  GOOD: face('smiley', '#ffd54f'),
  EXCELLENT: face('smiley-wink', '#ffc928'),
  THANKS_FEEDBACK: scene('pink', 'hand-heart', [['heart', 'pink', 'top']]),
  SMILE: face('smiley', '#ffd54f'),
  LIKE: square(object('thumbs-up', 96, 96, 180, '#d4f5ff')),
  DISLIKE: square(object('thumbs-down', 96, 96, 180, '#fcd7de')),
  CONVERT_DOCUMENT: scene('blue', 'file-doc', [['arrows-left-right', 'blue']]),
  REQUEST_NOTIFICATION_PERMISSION: scene('pink', 'bell-ringing', [['check', 'green']]),
  ASK_NOTIFICATION: scene('blue', 'device-mobile', [['bell', 'pink', 'top']]),
  ACCESS_RESTRICTION: scene('pink', 'shield-warning', [['globe-simple', 'pink']]),
  COVER_NOTIFICATION: banner(
    750,
    320,
    '#fff1cc',
    '#ffebef',
    `${object('bell-ringing', 375, 160, 210, '#fff')}${badge('chat-text', 545, 100, 64, solid.blue)}${badge('at', 210, 214, 64, solid.pink)}`,
  ),
  WRONG_ACCOUNT: scene('yellow', 'user-switch', [['x', 'pink']]),
  SWITCH_LANGUAGE: scene('blue', 'globe-hemisphere-west', [['translate', 'pink']]),
  MAINTENANCE: scene('yellow', 'wrench', [['gear-six', 'blue']]),
  SIGN_IN_FOR_ENHANCED_FEATURE: scene('blue', 'sign-in', [['star', 'yellow', 'top']]),
  CANNOT_SHARE_JUST_YET: scene('yellow', 'share-network', [['clock', 'yellow']]),
  DEACTIVATE_SUCCESS: scene('grey', 'user-circle-minus', [['check', 'green']]),
  COMING_SOON: scene('pink', 'calendar-star', [['clock', 'blue']]),
  HOURGLASS: scene('yellow', 'hourglass-medium', [], { cloud: 'b' }),
};

/** File names that don't follow from their keys, because stored links and older builds use them. */
const ownNames = {
  TAVIX_SYMBOL: 'logo/tavix-symbol',
  LOGO_WITH_NAME: 'logo/logo-with-name',
  IC_REQUEST_PERMISSION: 'image/ic_request_permission',
  BG_GRADIENT_FORCE_UPDATE: 'image/force_update_bg_gradient',
  UNAUTHORIZATION_ZURAVA: 'image/unauthorizationZurava',
  NEW_FOLDER: 'image/new_folder',
  IC_BELL_NOTIFY: 'image/ic_bell_notify',
  NOT_FOUND: 'image/not_found',
  REQUEST_NOTIFICATION_PERMISSION: 'image/request_notification_permission',
  ASK_NOTIFICATION: 'image/ask_notification',
  COVER_NOTIFICATION: 'image/cover_notification',
};
/**
 * `EMPTY_DOCS` becomes `image/empty-docs.png`, while `NOT_FOUND` keeps its underscore through
 * `ownNames`. The drawing loop and the generated module both use this function, so their paths
 * agree.
 */
const fileOf = (key) => `${ownNames[key] ?? `image/${key.toLowerCase().replaceAll('_', '-')}`}.png`;

/**
 * The PATH is searched only if CHROMIUM isn't set. If the search finds nothing, the command fails
 * and the script stops here.
 */
const executablePath = process.env.CHROMIUM ?? execSync('command -v chromium', { encoding: 'utf8' }).trim();
/**
 * Embedding the font in the page saves it from loading a local file. The labels and the name
 * beside the logo need it.
 */
const typeface = readFileSync(
  join(root, 'node_modules/@expo-google-fonts/plus-jakarta-sans/700Bold/PlusJakartaSans_700Bold.ttf'),
).toString('base64');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage();
/**
 * Keys from the command line, spelt as in `pictures`. Without any, all pictures are drawn.
 */
const wanted = process.argv.slice(2);
for (const [key, { width, height, svg }] of Object.entries(pictures)) {
  if (wanted.length && !wanted.includes(key)) continue;
  // The screenshot covers just the viewport, so this sets the size of the image.
  await page.setViewportSize({ width, height });
  // Without these styles, the page's margin would shift the drawing and cut off its edge.
  await page.setContent(
    `<style>@font-face{font-family:Jakarta;font-weight:700;src:url(data:font/ttf;base64,${typeface})}body{margin:0}svg{display:block}</style><svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${svg}</svg>`,
  );
  // Setting the content doesn't guarantee that the font is ready, and a screenshot taken too early
  // could show text in a substitute font.
  await page.evaluate(() => document.fonts.ready);
  const path = join(root, 'src/assets/images', fileOf(key));
  // The names lead into different folders, `image` and `logo`, which may not exist yet.
  mkdirSync(dirname(path), { recursive: true });
  // Leaves the areas around the drawing transparent instead of white, so the images fit on any
  // background.
  await page.screenshot({ path, omitBackground: true });
}
await browser.close();

// Lists every key, even if only some pictures were drawn, so a partial run doesn't remove the
// others from the module. Their files stay as they are. Each path is written out in its own
// `require`, because Metro resolves them while bundling and can't follow a computed path. A new
// key therefore needs its picture drawn before the app is bundled.
writeFileSync(
  join(root, 'src/ui/images/imageAssets.ts'),
  `// Written by src/assets/sources/pictures.mjs together with the pictures.
import type { ImageSourcePropType } from 'react-native';

/** \`require\` has no type of its own. */
const typed = <Name extends string>(sources: Record<Name, ImageSourcePropType>) => sources;

export const ImageAssets = typed({
${Object.keys(pictures)
  .map((key) => `  ${key}: require('@/assets/images/${fileOf(key)}'),`)
  .join('\n')}
});
`,
);
console.log(`${Object.keys(pictures).length} pictures`);
