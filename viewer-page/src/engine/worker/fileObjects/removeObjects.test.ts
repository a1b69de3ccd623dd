/*
 * Builds tiny files in memory, runs `removeObjects` on them and compares only what saving adds.
 * `changed` chains the steps: `writeFile` makes the bytes, `WrittenFile` reads and edits them, and
 * the text behind the original length is kept. Object 1 is the root and can double as the page, so
 * one dictionary may hold both `Annots` and `AcroForm`.
 */
import { type Removals, removeObjects } from './removeObjects';
import { WrittenFile } from './WrittenFile';

/** Returns a file with PDFium's layout. `objects` contains the text between "obj" and "endobj". */
function writeFile(objects: string[]): Uint8Array {
  let text = '%PDF-1.7\r\n%binary\r\n';
  const rows = objects.map((object, index) => {
    // Must run before the object is appended: the length is then its offset. Characters count as
    // bytes because the text is written as Latin-1.
    const row = `${String(text.length).padStart(10, '0')} 00000 n\r\n`;
    text += `${index + 1} 0 obj\r\n${object}\r\nendobj\r\n`;
    return row;
  });
  const start = text.length;
  text += `xref\r\n0 ${objects.length + 1}\r\n0000000000 65535 f\r\n${rows.join('')}trailer\r\n<</Root 1 0 R /Size ${objects.length + 1}>>\r\nstartxref\r\n${start}\r\n%%EOF\r\n`;
  return Buffer.from(text, 'latin1');
}

/** Returns the changed objects. */
async function changed(objects: string[], removals: Partial<Removals> = {}): Promise<string> {
  const bytes = writeFile(objects);
  const file = await WrittenFile.read(bytes);
  removeObjects(file, { removed: new Set(), clearedFields: new Set(), isFormChanged: false, ...removals });
  const update = Buffer.from((await file.save()).subarray(bytes.length)).toString('latin1');
  return update.split(/^xref/m)[0].replace(/\s+/g, ' ').trim();
}

const [widget, part] = ['<</Subtype/Widget/T(a)>>', '<</Subtype/Widget/T(b)/Parent 3 0 R>>'];

// In the last case, 4 is left out because it has a `Parent`, and 3 and 2 are sorted by object
// number.
it.each([
  [
    'a form without the array',
    ['<</AcroForm 2 0 R>>', '<</DA(/Helv)>>'],
    '2 0 obj << /DA (/Helv) /Fields [ ] >> endobj',
  ],
  ['a complete form', ['<</AcroForm<</Fields[2 0 R]>>/Annots[2 0 R]>>', widget], ''],
  ['no form', ['<</AcroForm 2 0 R>>', 'null'], ''],
  [
    'fields of an added page',
    ['<</Annots[4 0 R 3 0 R 2 0 R]>>', widget, widget, part],
    '1 0 obj << /Annots [ 4 0 R 3 0 R 2 0 R ] /AcroForm << /Fields [ 2 0 R 3 0 R ] >> >> endobj',
  ],
])('completes the field list of a form: %s', async (_, objects, expected) => {
  expect(await changed(objects)).toBe(expected);
});

// `Annots` closes up, while `K` keeps a null in the place of the reference.
it('removes all references to a deleted annotation, and leaves no gap on its page', async () => {
  const page = '<</Annots[<</Rect[0 0 9 9]>> 2 0 R 3 0 R]/StructTreeRoot<</K[0 2 0 R]>>>>';
  expect(await changed([page, '<<>>', '<</IRT 2 0 R>>'], { removed: new Set([2]) })).toBe(
    '1 0 obj << /Annots [ << /Rect [ 0 0 9 9 ] >> 3 0 R ] /StructTreeRoot << /K [ 0 null ] >> >> endobj 3 0 obj << >> endobj',
  );
});
