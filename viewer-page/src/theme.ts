import medium from '@expo-google-fonts/plus-jakarta-sans/500Medium/PlusJakartaSans_500Medium.ttf';
import semiBold from '@expo-google-fonts/plus-jakarta-sans/600SemiBold/PlusJakartaSans_600SemiBold.ttf';
import { Colors } from '@/ui/theme/colors';
import bars from './styles/bars.css';
import base from './styles/base.css';
import floating from './styles/floating.css';
import pages from './styles/pages.css';
import panels from './styles/panels.css';

const face = (weight: number, base64: string) =>
  `@font-face{font-family:Tavix;font-weight:${weight};src:url(data:font/ttf;base64,${base64})}`;

const palette = Object.entries(Colors)
  .filter(([, color]) => typeof color === 'string')
  .map(([name, color]) => `--${name.toLowerCase().replaceAll('_', '-')}:${color}`)
  .join(';');

/** Adds the app's colours and font. */
export function addStyles() {
  const style = document.createElement('style');
  style.textContent = `${face(500, medium)}${face(600, semiBold)}:root{${palette}}${base}${pages}${bars}${floating}${panels}`;
  document.head.append(style);
}
