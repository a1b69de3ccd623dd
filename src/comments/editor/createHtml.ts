/*
 * Builds the complete page of the editor as one string, with script, styles and font inline, since
 * its policy blocks network requests. The assets are imported on demand and then combined with the
 * look that the caller wants. The comment's text isn't part of the page; it follows over the
 * bridge after loading.
 */
import { randomId } from '@/platform/basics/randomId';
import { Colors } from '@/ui/theme/colors';

export interface EditorStyle {
  placeholder: string;
  background?: string;
  color?: string;
  placeholderColor?: string;
  /** Additional style sheets. */
  customStyles?: string[];
}

/**
 * Has the same keys as the JSON that page/build.mjs writes, so both must change together.
 */
export interface EditorAssets {
  script: string;
  style: string;
  /** Font file in base64. */
  font: string;
}

const FONT_FAMILY = 'Axiforma';

/**
 * The editor's height is rounded down to a multiple of its line height, so that no line is cut
 * off: 130px becomes 120px, which is six lines.
 */
const ownStyle = ({ background, color, placeholderColor }: EditorStyle, font: string) => `
@font-face {
  font-family: '${FONT_FAMILY}';
  src: url('data:font/ttf;charset=utf-8;base64,${font}') format('truetype');
  font-weight: normal;
  font-style: normal;
  font-display: swap;
}
html, body { height: 100%; margin: 0; background: ${background}; }
/* Small text loses the typeface's narrow spaces when its letters are set on whole pixels. */
body { text-rendering: geometricPrecision; word-spacing: 0.05em; }
.ql-container { font-family: '${FONT_FAMILY}', sans-serif; font-size: 14px; color: ${color}; }
.ql-editor { padding: 0 8px; line-height: 20px; height: round(down, 100%, 20px); }
.ql-editor.ql-blank::before { left: 8px; right: 8px; color: ${placeholderColor}; font-style: normal; }
`;

/** Loaded with the first editor instead of at app start. */
export const loadEditorAssets = async (): Promise<EditorAssets> =>
  (await import('../../../build/comment-editor.json')).default;

/** Returns the editor's page. Its content security policy allows only our script, whatever the comment contains. */
export function createHtml(look: EditorStyle, { script, style, font }: EditorAssets) {
  const complete = {
    background: 'white',
    color: 'rgb(32, 35, 42)',
    placeholderColor: Colors.NEUTRAL_40,
    ...look,
  };
  const nonce = randomId();
  // The nonce must match the one on both script elements, or they won't run. Style elements carry
  // none and therefore need 'unsafe-inline'.
  const policy = `default-src 'none'; script-src 'nonce-${nonce}'; style-src 'unsafe-inline'; font-src data:`;
  // Escaped so that a closing script tag in the placeholder can't end the element. The script
  // still reads the same text.
  const options = JSON.stringify({ placeholder: look.placeholder }).replaceAll('<', '\\u003c');
  // Later sheets win over earlier ones of equal specificity, so custom styles come last.
  const styles = [style, ownStyle(complete, font), ...(look.customStyles ?? [])];
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<meta name="viewport" content="width=device-width, user-scalable=1.0,initial-scale=1.0,minimum-scale=1.0,maximum-scale=1.0">
${styles.map((text) => `<style>${text}</style>`).join('\n')}
</head>
<body>
<div id="editor"></div>
<script nonce="${nonce}">${script}</script>
<script nonce="${nonce}">startEditor(document.getElementById('editor'), ${options});</script>
</body>
</html>`;
}
