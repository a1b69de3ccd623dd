/*
 * Builds the page's styles as one string and puts them into the document head. The Arimo faces and
 * the colour variables are computed once, when the module loads, and addStyles joins them with the
 * other font and the imported style sheets. Font and CSS imports must yield base64 and plain text,
 * because they are pasted in unchanged.
 */
import medium from '@expo-google-fonts/plus-jakarta-sans/500Medium/PlusJakartaSans_500Medium.ttf';
import semiBold from '@expo-google-fonts/plus-jakarta-sans/600SemiBold/PlusJakartaSans_600SemiBold.ttf';
import cyrillic from '@fontsource/arimo/files/arimo-cyrillic-400-normal.woff2';
import greek from '@fontsource/arimo/files/arimo-greek-400-normal.woff2';
import latin from '@fontsource/arimo/files/arimo-latin-400-normal.woff2';
import latinExtended from '@fontsource/arimo/files/arimo-latin-ext-400-normal.woff2';
import vietnamese from '@fontsource/arimo/files/arimo-vietnamese-400-normal.woff2';
import ranges from '@fontsource/arimo/unicode.json';
import { Colors } from '@/ui/theme/colors';
import bars from './styles/bars.css';
import base from './styles/base.css';
import floating from './styles/floating.css';
import pages from './styles/pages.css';
import panels from './styles/panels.css';

const face = (weight: number, base64: string) =>
  `@font-face{font-family:Tavix;font-weight:${weight};src:url(data:font/ttf;base64,${base64})}`;

/** The font of texts on pages. */
const textFaces = Object.entries({ cyrillic, greek, latin, 'latin-ext': latinExtended, vietnamese })
  .map(([name, base64]) => {
    // The keys of the object above must match those in unicode.json, hence the quoted 'latin-ext'.
    const range = ranges[name as keyof typeof ranges];
    return `@font-face{font-family:Arimo;src:url(data:font/woff2;base64,${base64});unicode-range:${range}}`;
  })
  .join('');

/**
 * Turns each name into a custom property: a key DARK_BLUE would become --dark-blue. Values that
 * aren't strings are left out.
 */
const palette = Object.entries(Colors)
  .filter(([, color]) => typeof color === 'string')
  .map(([name, color]) => `--${name.toLowerCase().replaceAll('_', '-')}:${color}`)
  .join(';');

/** Adds the app's colours and font. */
export function addStyles() {
  const style = document.createElement('style');
  style.textContent = `${face(500, medium)}${face(600, semiBold)}${textFaces}:root{${palette}}${base}${pages}${bars}${floating}${panels}`;
  document.head.append(style);
}
