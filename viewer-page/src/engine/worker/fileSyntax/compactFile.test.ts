/*
 * Passes small handmade files through `compactFile` and searches the result as Latin-1 text, which
 * keeps one character per byte. `file` numbers the objects from 1 in the order given, and `root`
 * picks the one from which everything kept must be reachable. The expectations cover what is
 * dropped, the rebuilt offsets, form and annotation lists, the trailer's `ID`, unreadable input
 * and size.
 */
import { compactFile } from './compactFile';

/** Returns a file with PDFium's layout. `objects` contains the text between "obj" and "endobj". */
function file(objects: string[], root: number): Uint8Array {
  let text = '%PDF-1.7\r\n%binary\r\n';
  const rows = objects.map((object, index) => {
    const row = `${String(text.length).padStart(10, '0')} 00000 n\r\n`;
    text += `${index + 1} 0 obj\r\n${object}\r\nendobj\r\n`;
    return row;
  });
  const start = text.length;
  text += `xref\r\n0 ${objects.length + 1}\r\n0000000000 65535 f\r\n${rows.join('')}trailer\r\n<</Root ${root} 0 R /Size 9>>\r\nstartxref\r\n${start}\r\n%%EOF\r\n`;
  return Buffer.from(text, 'latin1');
}

// Object 1 refers to 4, but nothing refers to 1, so both go. The `1 0 R` in the stream's data
// doesn't count as a reference.
it('drops what nothing refers to and keeps the rest findable', () => {
  const clean = compactFile(
    file(
      [
        '<</Old(deleted words)/Next 4 0 R>>',
        '<</Pages 3 0 R>>',
        '<</Length 9>>stream\r\n1 0 R here\r\nendstream',
        '(orphan)',
      ],
      2,
    ),
  );
  const text = Buffer.from(clean ?? []).toString('latin1');
  expect(text).not.toMatch(/deleted words|orphan/);
  // The highest number kept is 3, plus one for entry 0. The input's 9 is not carried over.
  expect(text).toContain('/Size 4');
  const offsets = Array.from(text.matchAll(/^(\d{10}) 00000 n/gm), ([, offset]) =>
    text.slice(Number(offset), Number(offset) + 7),
  );
  expect(offsets).toEqual(['2 0 obj', '3 0 obj']);
  expect(text.slice(Number(/startxref\s+(\d+)/.exec(text)?.[1])).startsWith('xref')).toBe(true);
});

it('gives a form its list of fields, where the engine left it out', () => {
  const saved = (form: string) =>
    Buffer.from(compactFile(file(['<</AcroForm 2 0 R>>', form], 1)) ?? []).toString('latin1');
  expect(saved('<</DA(/Helv)>>')).toContain('2 0 obj\r\n<</Fields[]/DA(/Helv)>>');
  expect(saved('<</Fields[ 1 0 R ]>>')).toContain('2 0 obj\r\n<</Fields[ 1 0 R ]>>');
  // Without a dictionary there is nowhere to insert the list, and no field calls for a new form.
  expect(saved('null')).toContain('2 0 obj\r\nnull');
});

it('leaves no gaps in the list of what lies on a page, whatever else stands there', () => {
  const page = '<</Annots[<</Parent 2 0 R/Rect[0 0 9 9]>> 2 0 R 3 0 R]>>';
  const clean = compactFile(file([page, '<<>>', '<<>>'], 1), new Set(), [2]);
  // Only the list's own entry is cut, which leaves two blanks. The `Parent` inside the first
  // annotation still names object 2.
  expect(Buffer.from(clean ?? []).toString('latin1')).toContain('[<</Parent 2 0 R/Rect[0 0 9 9]>>  3 0 R]');
});

it('keeps the identity of the file, to which its passwords belong, byte by byte', () => {
  const identity = '/ID[(\x80\x92\x9f)(\xff)]';
  // The identity goes into the trailer, behind the table, so the offsets written before stay
  // right.
  const text = Buffer.from(file(['<<>>'], 1))
    .toString('latin1')
    .replace('/Size 9', `${identity}/Size 9`);
  expect(Buffer.from(compactFile(Buffer.from(text, 'latin1')) ?? []).toString('latin1')).toContain(identity);
});

it.each(['', 'no file', '%PDF-1.7\nstartxref\n99\n%%EOF'])('refuses what it does not understand: %j', (text) => {
  expect(compactFile(Buffer.from(text))).toBeUndefined();
});

it('takes files with very many objects, in one list or not', () => {
  // Passing this many references as arguments of a single call could exceed the engine's limit.
  const count = 130_000;
  const kids = Array.from({ length: count }, (_, index) => `${index + 3} 0 R`).join(' ');
  const clean = compactFile(file([`<</Pages 2 0 R>>`, `<</Kids[${kids}]>>`, ...Array(count).fill('<<>>')], 1));
  expect(Buffer.from(clean ?? []).toString('latin1')).toContain(`/Size ${count + 3}`);
});
