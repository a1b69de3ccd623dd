/*
 * Checks the text form of commands in both directions, and the helpers for custom data and flags.
 * Most cases parse a short XML snippet with the real reader and compare either the written text or
 * the parsed result, so reading and writing are tested together.
 */
import {
  customData,
  readCommand,
  withCustomData,
  withFlag,
  writeAnnotations,
  writeDeletion,
  type XfdfElement,
} from './XfdfElement';

/**
 * Must match the export template character for character, since the first test compares whole
 * commands.
 */
const command = (inside: string) =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">${inside}</xfdf>`;

/**
 * Returns the first annotation only; the cast hides that the result is undefined if the snippet
 * can't be parsed.
 */
const readAnnotation = (inside: string) => readCommand(command(`<add>${inside}</add>`))?.annotations[0] as XfdfElement;

describe('commands', () => {
  it('are written exactly as they were read', () => {
    const ink =
      '<ink name="a" foreign="1 &lt; 2 &amp; &quot;3&quot;" flags="print"><inklist><gesture>1,2;3,4</gesture></inklist><unknown deep="x">words &amp; more<b/></unknown></ink>';
    expect(writeAnnotations('add', [readAnnotation(ink)])).toBe(
      command(`<fields/><add>${ink}</add><modify/><delete/>`),
    );
  });

  // Without its appearance the element has no children left, so it closes itself.
  it('never contain the appearance or the private author id', () => {
    const written = writeAnnotations('modify', [
      readAnnotation('<square name="a" __trnAuthorID="7"><appearance>big</appearance></square>'),
    ]);
    expect(written).toContain('<modify><square name="a"/></modify>');
  });

  // In the last case `text` stands beside `add` instead of inside it, so it must not be read as an
  // annotation.
  it.each([
    ['a changed annotation', '<add/><modify><line name="x"/></modify>', ['x'], []],
    ['two deletions', '<delete><id>a</id><id>b</id></delete>', [], ['a', 'b']],
    ['the deletion of a reply', '<add/><text inreplyto="root"/><delete><id>reply</id></delete>', [], ['reply']],
  ])('are read with %s', (_, inside, annotations, deleted) => {
    const content = readCommand(command(inside));
    expect(content?.annotations.map(({ attributes }) => attributes.name)).toEqual(annotations);
    expect(content?.deletedNames).toEqual(deleted);
  });

  // The last text is well-formed, but has the wrong root element.
  it.each(['', '<xfdf><add>', 'no xml', '<html/>'])('return nothing if they are broken: "%s"', (text) => {
    expect(readCommand(text)).toBeUndefined();
  });

  it('contain the values of form fields', () => {
    const fields =
      '<fields><field name="a.b" page="0"><value>Tiếng Việt</value></field></fields><add/><modify/><delete/>';
    expect(readCommand(command(fields))?.fields).toEqual([{ name: 'a.b', value: 'Tiếng Việt' }]);
  });

  it('escape the name of a deleted annotation', () => {
    expect(readCommand(writeDeletion('a<b>&$1', 'D:20240101000000Z'))?.deletedNames).toEqual(['a<b>&$1']);
  });
});

describe('custom data', () => {
  // A key set to undefined is removed, while one that isn't mentioned stays.
  it('keeps the keys of other programs', () => {
    const stamp = readAnnotation('<stamp><trn-custom-data bytes="{&quot;theirs&quot;:1,&quot;old&quot;:2}"/></stamp>');
    expect(customData(withCustomData(stamp, { remoteId: 'r', old: undefined }))).toEqual({ theirs: 1, remoteId: 'r' });
  });

  // `[1]` and `null` are valid JSON, but can't hold keys, so they count as empty too.
  it.each(['not json', '', '[1]', 'null'])('is empty if its attribute contains %j', (bytes) => {
    expect(customData(readAnnotation(`<stamp><trn-custom-data bytes="${bytes}"/></stamp>`))).toEqual({});
  });
});

// Setting the flag leaves a comma behind it even if no other flag follows. Clearing the last flag
// removes the attribute, and a rewritten list is in lower case.
it.each([
  ['print', true, 'hidden,print'],
  [undefined, true, 'hidden,'],
  ['hidden,print', false, 'print'],
  ['Print,HIDDEN', false, 'print'],
  ['hidden,', false, undefined],
])('changes the flags %s with hidden %s to %s', (flags, isSet, expected) => {
  const element: XfdfElement = { name: 'text', attributes: flags ? { flags } : {}, children: [] };
  expect(withFlag(element, 'hidden', isSet).attributes.flags).toBe(expected);
});
