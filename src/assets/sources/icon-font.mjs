// Generates src/assets/fonts/tavix-icon.ttf and its glyph map from an open-source icon set.
// Run it after changing the list: node src/assets/sources/icon-font.mjs
import { createWriteStream, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import svg2ttf from 'svg2ttf';
import { SVGIcons2SVGFontStream } from 'svgicons2svgfont';

const root = new URL('../../../', import.meta.url).pathname;
/**
 * Lies in Unicode's private use area, so no glyph takes the place of a real character. The first
 * name in the list gets this code point, the second 0xf102.
 */
const FIRST_CODE_POINT = 0xf101;

/** Glyph names and their source icons. Add new ones at the end, because the order determines the code points. */
const glyphs = `
add-user user-plus
add plus
attach-file paperclip
basic-arrow-right arrow-right
basic-bag briefcase
basic-blank-page file
basic-camera camera:fill
basic-cancel-upload-document x-circle:fill
basic-check-color check-circle:fill
basic-check-secondary-60 check-circle
basic-check check
basic-checkbox check:bold
basic-chevron-left caret-left
basic-chevron-right caret-right
basic-close-modal x:bold
basic-close x
basic-comment chat-text
basic-crown crown:fill
basic-double-check checks
basic-download download-simple
basic-dropdown-down caret-down:fill
basic-edit-2 pencil-simple-line
basic-edit-3 note-pencil
basic-edit pencil-simple
basic-error-red warning-circle:fill
basic-eye-close eye-slash
basic-eye-open eye
basic-filter funnel-simple
basic-folder-location folder-simple-user
basic-folder folder-simple:fill
basic-grid squares-four
basic-image image
basic-info info
basic-lightning lightning:fill
basic-link link-simple
basic-list list-bullets
basic-logo-apple apple-logo:fill
basic-medal medal:fill
basic-more-vertical dots-three-vertical:bold
basic-move folder-simple-plus
basic-my-documents files
basic-notification bell
basic-recycle-circle arrows-clockwise
basic-search magnifying-glass
basic-setting gear-six
basic-shared-folder-location folder-user
basic-star star
basic-starred star:fill
basic-status-success check-circle:fill
basic-team-documents stack
basic-team users-three
basic-trash trash
basic-unlock lock-simple-open
basic-upload upload-simple
basic-user user
bold-rich-text text-b:bold
check-circle check-circle
chevron-down caret-down
zurava circle
contact-support headset
copy copy
cross x
document-info file-text
dropbox dropbox-logo:fill
eraser eraser
folder folder-simple
freetext text-t
help question
highlight highlighter
icon-earth globe-hemisphere-west
icon-lock lock-simple
icon-more-circle dots-three-circle
image image-square
info-outline info
ink scribble
italic-rich-text text-italic:bold
language translate
line line-segment
location-org buildings
location-personal house-simple
location-team users
menu-documents file-text:fill
pencil-mode pencil-line
polygon polygon
polyline line-segments
send-a-copy paper-plane-tilt
share-icon share-network
sign-out sign-out
signature signature
square square
squiggly wave-sine
stamp stamp
strikeout text-strikethrough
tick check:bold
underline-rich-text text-underline:bold
underline text-underline
`
  .trim()
  .split('\n')
  .map((line, index) => {
    // Several names may share a drawing, as `basic-checkbox` and `tick` do, and each still gets
    // its own code point. The names themselves must be unique, because they become object keys in
    // the glyph map.
    const [name, drawing] = line.split(' ');
    // Without a weight, the icon is regular, and its file has no suffix: `plus` gives
    // regular/plus.svg, but `camera:fill` gives fill/camera-fill.svg.
    const [icon, weight = 'regular'] = drawing.split(':');
    const file = weight === 'regular' ? icon : `${icon}-${weight}`;
    return {
      name,
      path: join(root, `node_modules/@phosphor-icons/core/assets/${weight}/${file}.svg`),
      codePoint: FIRST_CODE_POINT + index,
    };
  });

/**
 * Only an intermediate step: the SVG font is read back below and converted to TrueType.
 */
const svgFont = join(tmpdir(), 'tavix-icon.svg');
/**
 * `normalize` scales the icons to the font's height, so the size of the source drawings doesn't
 * matter.
 */
const font = new SVGIcons2SVGFontStream({ fontName: 'tavix-icon', fontHeight: 1024, normalize: true, log: () => {} });
/**
 * Connect the output before writing any icon, so that the data can flow off. Wait for this promise
 * only after `end`, because it can't settle while the font still expects icons.
 */
const written = pipeline(font, createWriteStream(svgFont));
for (const { name, path, codePoint } of glyphs) {
  // Every source icon starts with an invisible frame, which gives all glyphs the same size.
  const icon = Readable.from([readFileSync(path)]);
  // The font stream takes the glyph's name and character from this property, so set it before the
  // icon is written.
  icon.metadata = { name, unicode: [String.fromCodePoint(codePoint)] };
  font.write(icon);
}
// Tells the stream that no more icons follow, which lets it finish the font.
font.end();
// The file is complete only now. A failure in the stream also surfaces here, before the old font
// is overwritten.
await written;

/**
 * A fixed timestamp keeps the date of the run out of the font, so unchanged icons don't produce a
 * different file.
 */
const ttf = svg2ttf(readFileSync(svgFont, 'utf8'), { ts: 0, version: '1.0' });
writeFileSync(join(root, 'src/assets/fonts/tavix-icon.ttf'), ttf.buffer);

/**
 * Turns `basic-edit-2` into `BASIC_EDIT_2`, which is valid as a key without quotes.
 */
const constant = (name) => name.toUpperCase().replaceAll('-', '_');
// Font and map come from the same list, so they must be written together: an old map would show
// wrong glyphs after a change of order. `IconName` leads from a constant to a glyph name, and
// `IconGlyphMap` from there to the code point. Names with a hyphen need quotes as keys:
// `'add-user': 0xf101`, but `add: 0xf102`.
writeFileSync(
  join(root, 'src/ui/icons/iconGlyphMap.ts'),
  `// Written by src/assets/sources/icon-font.mjs together with the font.

export const IconName = {
${glyphs.map(({ name }) => `  ${constant(name)}: '${name}',`).join('\n')}
} as const;

export type IconNameValue = (typeof IconName)[keyof typeof IconName];

export const IconGlyphMap: Record<IconNameValue, number> = {
${glyphs.map(({ name, codePoint }) => `  ${/-/.test(name) ? `'${name}'` : name}: 0x${codePoint.toString(16)},`).join('\n')}
};
`,
);
// The last code point minus 0xf100 equals the number of glyphs.
console.log(`${glyphs.length} glyphs, last U+${glyphs.at(-1).codePoint.toString(16)}`);
