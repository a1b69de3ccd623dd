/*
 * Reads markup in one pass into a flat list of paragraphs, without building a tree. Tags only
 * change shared state: the open formats, the pending marker, and whether the next text starts a
 * paragraph. Text goes through `write`, which creates a paragraph when it is needed, so a list tag
 * around its items adds no empty one.
 */
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';

export interface TextRun {
  text: string;
  bold?: boolean;
  italic?: boolean;
  underline?: boolean;
  strike?: boolean;
  isMention?: boolean;
}

interface Paragraph {
  /** Bullet or number of a list item. */
  marker?: string;
  runs: TextRun[];
}

type Look = Omit<TextRun, 'text'>;

const looks: Record<string, keyof Look> = {
  b: 'bold',
  strong: 'bold',
  i: 'italic',
  em: 'italic',
  u: 'underline',
  s: 'strike',
  strike: 'strike',
  span: 'isMention',
};

/** Converts sanitized comment markup to paragraphs of formatted text. */
export function readRichText(markup: string): Paragraph[] {
  const paragraphs: Paragraph[] = [];
  // May hold a format twice: in `<b><strong>` the first closing tag removes one `bold`, and the
  // text stays bold until the second.
  const open: (keyof Look)[] = [];
  let isNew = true;
  let marker: string | undefined;
  let number = 0;
  let isBulletList = false;

  const write = (text: string) => {
    if (isNew) paragraphs.push({ ...(marker && { marker }), runs: [] });
    isNew = false;
    marker = undefined;
    const look: Look = Object.fromEntries(open.map((name) => [name, true]));
    if (text) paragraphs.at(-1)?.runs.push({ text, ...look });
  };

  // The capturing group keeps the tags in the result. Entities are decoded later, so an escaped
  // `<d>` stays text.
  for (const piece of markup.split(/(<[^<>]+>)/)) {
    const [, slash, name = ''] = piece.match(/^<(\/?)(\w+)/) ?? [];
    const look = looks[name];
    if (!name) {
      if (piece) write(removeHTMLTag(piece));
    } else if (look) {
      if (!slash) open.push(look);
      else if (open.includes(look)) open.splice(open.lastIndexOf(look), 1);
    } else if (name === 'br') {
      // Adds an empty paragraph for `<p><br></p>`, but nothing after text, as in `a<br>b`.
      write('');
      isNew = true;
    } else {
      isNew = true;
      if (name === 'ol' || name === 'ul') {
        number = 0;
        isBulletList = name === 'ul';
      }
      if (name !== 'li' || slash) continue;
      const isBullet = isBulletList || piece.includes('bullet');
      // Like the editor, which continues the numbers after bullets.
      if (!isBullet) number += 1;
      marker = isBullet ? '•' : `${number}.`;
    }
  }
  return paragraphs;
}
