import * as files from './fileNames';
import {
  checkURL,
  FILE_REGEX,
  HTML_REGEX,
  IS_CONTAIN_URL_REGEX,
  REGEX_VALIDATED_NAME,
  UUID_REGEX,
} from './linkPatterns';
import { REGEX_VALIDATED_XSS } from './scriptMarkup';
import * as texts from './textHelpers';

const WORD_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

// biome-ignore lint/suspicious/noExplicitAny: one table for functions of all kinds
const cases: [(...input: any[]) => unknown, unknown[], unknown][] = [
  [files.convertMimeType, ['JPG'], 'image/jpg'],
  [files.convertMimeType, ['docx'], WORD_TYPE],
  [files.convertMimeType, ['doc'], 'doc'],
  [files.convertMimeTypeToUpperCase, ['application/pdf'], 'PDF'],
  [files.isImage, ['png'], false],
  [files.isImage, ['image/heic'], true],
  [files.isOfficeFile, ['application/msword'], true],
  [files.isOfficeFile, ['doc'], false],
  [files.isOfficeFile, ['application/vnd.ms-excel.sheet.macroEnabled.12'], false],
  [files.canBeUpload, ['image/gif'], false],
  [files.canBeUpload, ['image/jpg'], true],
  [files.getNameWithoutTypeFile, ['.env'], '.env'],
  [files.getNameWithoutTypeFile, ['a.b.pdf'], 'a.b'],
  [files.getExtensionFromFileName, ['Report.PDF'], 'pdf'],
  [files.getShortMimeTypeFromString, ['notes.txt'], ''],
  [files.getShortMimeTypeFromBase64DataUrl, ['data:image/png;base64,AA'], 'image/png'],
  [files.replaceSpecialCharacterOfDocumentName, ['Q&A: 2024/25?'], 'Q_A_ 2024_25_'],
  [files.convertSize, [0], '0 KB'],
  [files.convertSize, [1280], '1.3 KB'],
  [files.convertSize, [1048575], '1024 KB'],
  [files.convertSize, [1600, 2], '1.56 KB'],
  [files.getUploadErrorMessage, ['fileSize', 200], 'File size must be less than 200 MB'],
  [texts.GenerateFirstLetterName, ['Red  Fox'], 'RF'],
  [texts.GenerateFirstLetterName, [' Sky'], 'S'],
  [texts.GenerateFirstLetterName, ['Été Bleu'], 'ÉB'],
  [texts.GenerateFirstLetterName, ['R. Fox'], 'NA'],
  [texts.nameFromEmail, ['ada.king+pdf@harbor.example'], 'ada king pdf'],
  [texts.nameFromEmail, ['R. Fox'], 'R. Fox'],
  [texts.maxLength23, ['x'.repeat(24)], `${'x'.repeat(20)}...`],
  [texts.getDomainFromEmail, ['nobody'], undefined],
  [texts.getNameZuravaByEmail, ['ada@harbor.example'], 'Harbor'],
  [texts.getNameZuravaByEmail, ['ada@harbor.example', true], 'Ada'],
  [texts.camelToSnakeCase, ['UploadDocument'], 'upload_document'],
];

test.each(cases.map(([rule, input, result]) => [rule.name, input, result, rule] as const))(
  'returns the right result from %s for %j: %j',
  (_, input, result, rule) => expect(rule(...input)).toBe(result),
);

test.each([
  [FILE_REGEX, 'file:///a/b.pdf', 'file:///a/b.pdf?x'],
  [UUID_REGEX, '00000000-0000-0000-0000-000000000000', '00000000-0000-6000-0000-000000000000'],
  [IS_CONTAIN_URL_REGEX, 'Team.io', '2.5.1'],
  [HTML_REGEX, 'Team <3', 'a < b'],
])('matches only the intended texts with %s', (pattern, matching, other) => {
  expect([checkURL(matching, pattern), checkURL(other, pattern)]).toEqual([true, false]);
});

test('reduces the spaces in a name to single ones', () => {
  expect('  Blue   Sky  '.replace(REGEX_VALIDATED_NAME, '')).toBe('Blue Sky');
});

test('removes markup that could run a script, and reads punctuation without delay', () => {
  const clean = (text: string) => text.replace(REGEX_VALIDATED_XSS, '');
  expect(clean('Hello <script>x</script>')).toBe('Hello >x</script>');
  expect(clean('see <img src=a onerror=b>')).toBe('see src=a onerror=b>');
  expect(clean('Is a < b, or "b" > a?')).toBe('Is a < b, or "b" > a?');
  const start = process.cpuUsage();
  clean(`<${':'.repeat(5000)}`);
  expect(process.cpuUsage(start).user).toBeLessThan(500_000);
});
