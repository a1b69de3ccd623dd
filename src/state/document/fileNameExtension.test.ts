/*
 * Checks how file names get their extension and how MIME types are shortened, mainly where name
 * and type disagree.
 */
import { convertMimeTypeToLowerCase, getFilenameWithExtension, getRenamedFilename } from './fileNameExtension';

// In "Plan 2.1", the text after the last dot is "1", which isn't a known extension, so ".pdf" is
// added.
it.each([
  ['Report', 'application/pdf', 'Report.pdf'],
  ['Report.pdf', 'application/pdf', 'Report.pdf'],
  ['Notes', '', 'Notes.pdf'],
  ['Plan 2.1', 'application/pdf', 'Plan 2.1.pdf'],
  ['letter.doc', 'application/msword', 'letter.doc'],
  ['Plan', 'application/vnd.google-apps.document', 'Plan.docx'],
  ['Plan.docx', 'application/vnd.google-apps.document', 'Plan.docx'],
  ['Sums', 'application/vnd.google-apps.spreadsheet', 'Sums.xlsx'],
  ['Pic', 'image/jpg', 'Pic.jpg'],
  ['Pic', 'image/jpeg', 'Pic.jpg'],
])('completes the name %s of type %j to %s', (name, type, expected) => {
  expect(getFilenameWithExtension(name, type)).toBe(expected);
});

// A registered type accepts only its own extension, in either case; an empty type accepts every
// supported one.
it.each([
  ['Report', 'application/pdf', 'Report.pdf'],
  ['Report.PDF', 'application/pdf', 'Report.PDF'],
  ['Report.docx', 'application/pdf', 'Report.docx.pdf'],
  ['Report.docx', '', 'Report.docx'],
])('completes the new name %s of type %j to %s', (name, type, expected) => {
  expect(getRenamedFilename(name, type)).toBe(expected);
});

// The office lookup runs before lowercasing, so the uppercase type misses it and only loses its
// prefix.
it.each([
  ['application/pdf', 'pdf'],
  ['Application/PDF ', 'pdf'],
  ['application/msword', 'doc'],
  ['APPLICATION/MSWORD', 'msword'],
  ['text/plain', 'text/plain'],
  [undefined, ''],
])('shortens the type %j to "%s"', (type, expected) => {
  expect(convertMimeTypeToLowerCase(type)).toBe(expected);
});
