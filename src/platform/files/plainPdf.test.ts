/*
 * Runs the encryption check on small PDFs built in memory. The read function just slices their
 * bytes, so the offsets in them have to be right.
 */
import { isPlain } from './plainPdf';

const table = 'xref\n0 1\n0000000000 65535 f \ntrailer\n';
/**
 * The dictionary is left open: a case can put /Encrypt inside it, where it counts, or behind the
 * stream keyword, where it is mere data.
 */
const stream = '7 0 obj\n<< /Type /XRef /Root 1 0 R';

/**
 * The header line takes 9 bytes, so the section begins at offset 9. With 12, reading would begin
 * at the last letter of "xref" and match nothing.
 */
const file = (section: string, start = 9) =>
  new Uint8Array(Buffer.from(`%PDF-1.7\n${section}\nstartxref\n${start}\n%%EOF\n`, 'latin1'));

it.each([
  ['a table without encryption', file(`${table}<< /Root 1 0 R >>`), true],
  ['a stream without encryption', file(`${stream} >>\nstream\n/Encrypt\nendstream`), true],
  ['an encrypted file', file(`${table}<< /Root 1 0 R /Encrypt 5 0 R >>`), false],
  ['an encrypted file with a stream', file(`${stream} /Encrypt 5 0 R >>\nstream\nendstream`), false],
  ['a table at another position', file(`${table}<< /Root 1 0 R >>`, 12), false],
  ['a truncated file', file(`${table}<< /Root 1 0 R >>`).subarray(0, 60), false],
  ['another type of file', new Uint8Array([1, 2, 3]), false],
])('detects whether a PDF is surely not encrypted: %s', async (_, bytes, isKnownToOpen) =>
  expect(await isPlain(bytes.length, async (start, end) => bytes.subarray(start, end))).toBe(isKnownToOpen),
);
