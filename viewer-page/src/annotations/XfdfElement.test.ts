import {
  customData,
  readCommand,
  withCustomData,
  withFlag,
  writeAnnotations,
  writeDeletion,
  type XfdfElement,
} from './XfdfElement';

const command = (inside: string) =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">${inside}</xfdf>`;

const readAnnotation = (inside: string) => readCommand(command(`<add>${inside}</add>`))?.annotations[0] as XfdfElement;

describe('commands', () => {
  it('come out as they went in, whatever they hold', () => {
    const ink =
      '<ink name="a" foreign="1 &lt; 2 &amp; &quot;3&quot;" flags="print"><inklist><gesture>1,2;3,4</gesture></inklist><unknown deep="x">words &amp; more<b/></unknown></ink>';
    expect(writeAnnotations('add', [readAnnotation(ink)])).toBe(
      command(`<fields/><add>${ink}</add><modify/><delete/>`),
    );
  });

  it('never carry the appearance or the private author id', () => {
    const written = writeAnnotations('modify', [
      readAnnotation('<square name="a" __trnAuthorID="7"><appearance>big</appearance></square>'),
    ]);
    expect(written).toContain('<modify><square name="a"/></modify>');
  });

  it.each([
    ['a mark under modify', '<add/><modify><line name="x"/></modify>', ['x'], []],
    ['two deletions', '<delete><id>a</id><id>b</id></delete>', [], ['a', 'b']],
    [
      'the hint of a deleted reply, which is no mark',
      '<add/><text inreplyto="root"/><delete><id>reply</id></delete>',
      [],
      ['reply'],
    ],
  ])('are read: %s', (_, inside, annotations, deleted) => {
    const content = readCommand(command(inside));
    expect(content?.annotations.map(({ attributes }) => attributes.name)).toEqual(annotations);
    expect(content?.deletedNames).toEqual(deleted);
  });

  it.each(['', '<xfdf><add>', 'no xml', '<html/>'])('that are broken give nothing: %s', (text) => {
    expect(readCommand(text)).toBeUndefined();
  });

  it('tell form values', () => {
    const fields =
      '<fields><field name="a.b" page="0"><value>Tiếng Việt</value></field></fields><add/><modify/><delete/>';
    expect(readCommand(command(fields))?.fields).toEqual([{ name: 'a.b', value: 'Tiếng Việt' }]);
  });

  it('delete by name, written so that it stays a name', () => {
    expect(readCommand(writeDeletion('a<b>&$1', 'D:20240101000000Z'))?.deletedNames).toEqual(['a<b>&$1']);
  });
});

describe('custom data', () => {
  it('keeps the keys that others wrote', () => {
    const stamp = readAnnotation('<stamp><trn-custom-data bytes="{&quot;theirs&quot;:1,&quot;old&quot;:2}"/></stamp>');
    expect(customData(withCustomData(stamp, { remoteId: 'r', old: undefined }))).toEqual({ theirs: 1, remoteId: 'r' });
  });

  it.each(['not json', '', '[1]', 'null'])('reads %j as nothing', (bytes) => {
    expect(customData(readAnnotation(`<stamp><trn-custom-data bytes="${bytes}"/></stamp>`))).toEqual({});
  });
});

it.each([
  ['print', true, 'hidden,print'],
  [undefined, true, 'hidden,'],
  ['hidden,print', false, 'print'],
  ['Print,HIDDEN', false, 'print'],
  ['hidden,', false, undefined],
])('flags %s, hidden %s: %s', (flags, isSet, expected) => {
  const element: XfdfElement = { name: 'text', attributes: flags ? { flags } : {}, children: [] };
  expect(withFlag(element, 'hidden', isSet).attributes.flags).toBe(expected);
});
