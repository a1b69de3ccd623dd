// Generates the app icons and the image of the splash screen. Needs Chromium on the PATH or in CHROMIUM.
// Run it after changing the logo: node src/assets/sources/launch.mjs
import { execSync } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';

const folder = new URL('../launch/', import.meta.url).pathname;

const gradient =
  '<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#ff758e"/><stop offset="1" stop-color="#ce2846"/></linearGradient></defs>';
const letter =
  '<path d="M52 62h88v24H109v60H83V86H52z" fill="#fff"/><path d="M140 108l7 19 19 7-19 7-7 19-7-19-19-7 19-7z" fill="#ffd4dc"/>';

const pictures = {
  // Phones round the corners themselves.
  icon: `${gradient}<rect width="192" height="192" fill="url(#g)"/>${letter}`,
  // Android may crop everything but the middle two thirds.
  'icon-foreground': `<g transform="translate(32 32) scale(.667)">${letter}</g>`,
  // Android only uses the shape, not the colours.
  notification: `<g transform="translate(-67 -70) scale(1.5)">${letter}</g>`,
  splash: `${gradient}<rect x="8" y="8" width="176" height="176" rx="48" fill="url(#g)"/>${letter}`,
};

const executablePath = process.env.CHROMIUM ?? execSync('command -v chromium', { encoding: 'utf8' }).trim();
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage();
for (const [name, drawing] of Object.entries(pictures)) {
  const size = name === 'notification' ? 96 : 1024;
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(
    `<style>body{margin:0}svg{display:block}</style><svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 192 192">${drawing}</svg>`,
  );
  await page.screenshot({ path: join(folder, `${name}.png`), omitBackground: true });
}
await browser.close();
