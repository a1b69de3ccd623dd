// Bundles the comment editor's script, styles and font as text. The app puts them into a page without network access.
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build, transform } from 'esbuild';

const here = dirname(fileURLToPath(import.meta.url));
const root = resolve(here, '../../../..');
const inPackages = (path) => join(root, 'node_modules', path);

const [script, style, font] = await Promise.all([
  build({
    entryPoints: [join(here, 'main.ts')],
    bundle: true,
    write: false,
    minify: true,
    target: ['es2022', 'safari16.4'],
    // A closing tag inside a string would end the script element.
  }).then(({ outputFiles }) => outputFiles[0].text.replaceAll('</script', '<\\/script')),
  readFile(inPackages('quill/dist/quill.core.css'), 'utf8')
    .then((text) => transform(text, { loader: 'css', minify: true }))
    .then(({ code }) => code),
  readFile(inPackages('@expo-google-fonts/plus-jakarta-sans/400Regular/PlusJakartaSans_400Regular.ttf'), 'base64'),
]);

await mkdir(join(root, 'build'), { recursive: true });
await writeFile(join(root, 'build/comment-editor.json'), JSON.stringify({ script, style, font }));
