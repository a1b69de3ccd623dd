import medium from '@expo-google-fonts/plus-jakarta-sans/500Medium/PlusJakartaSans_500Medium.ttf';
import semiBold from '@expo-google-fonts/plus-jakarta-sans/600SemiBold/PlusJakartaSans_600SemiBold.ttf';
import { Colors } from '@/ui/theme/colors';
import styles from './styles.css';

const face = (weight: number, base64: string) =>
  `@font-face{font-family:Tavix;font-weight:${weight};src:url(data:font/ttf;base64,${base64})}`;

const palette = Object.entries(Colors)
  .filter(([, color]) => typeof color === 'string')
  .map(([name, color]) => `--${name.toLowerCase().replaceAll('_', '-')}:${color}`)
  .join(';');

/** The app's own palette and typeface, so that the page doesn't look like a guest. */
export function addStyles() {
  const style = document.createElement('style');
  style.textContent = `${face(500, medium)}${face(600, semiBold)}:root{${palette}}${styles}`;
  document.head.append(style);
}
