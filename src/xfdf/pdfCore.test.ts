/*
 * Runs the functions of PDFCore on small commands and compares the text, attributes or maps that
 * come back. Helpers at the top put the commands together as strings, and many results are read
 * back through other PDFCore functions, so a broken reader can also fail the tests for building.
 * Those tests need the toolkit's setup, which supplies the author's email. The last groups cover
 * stamps, whose type depends on both subject and custom data, and comment maps, whose page numbers
 * must agree with the page attribute in the stored text.
 */
import { isSuperseded } from './concurrentEdits';
import { PDFCore } from './pdfCore';
import { setUpXfdfToolkit } from './xfdfToolkitSetup';

const command = (content: string) =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">${content}</xfdf>`;
const adding = (annotations: string) => command(`<add>${annotations}</add><modify/><delete/>`);
/**
 * The ampersand has to be escaped first. If it came last, a quote already written as &quot; would
 * become &amp;quot;, and the attribute would no longer hold readable JSON.
 */
const bytes = (data: object) =>
  `<trn-custom-data bytes="${JSON.stringify(data).replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/"/g, '&quot;')}"/>`;
const parse = (xfdf: string) => PDFCore.domParser().parseFromString(xfdf, 'text/xml');
const elementOf = (xfdf: string) => PDFCore.getAnnotationNode(parse(xfdf));

/**
 * The thread's first comment for the tests below. Replies are expected to take over its page 2 and
 * its color, and its flags contain no "hidden", so a test can tell when that is added.
 */
const comment = adding(
  '<text name="root" page="2" title="ann@example.com" subject="Comment" flags="print" color="#FF0000"><contents>Hi</contents></text>',
);

describe('reading commands', () => {
  // The order of elements in the command doesn't decide which one is found: the square and the ink
  // come first in their commands, yet the text and the reacttext win.
  it.each([
    ['finds a text element first', adding('<square name="a"/><text name="b"/>'), 'b'],
    ['finds other elements in the declared order', adding('<ink name="a"/><reacttext name="b"/>'), 'b'],
    ['finds an ellipse under its other name', adding('<circle name="a"/>'), 'a'],
    ['ignores widgets', adding('<widget name="a"/>'), ''],
    ['finds nothing in a broken command', '<xfdf><add>', ''],
  ])('%s', (_case, xfdf, name) => {
    expect(PDFCore.getAttributeFromXfdf(xfdf, 'name')).toBe(name);
  });

  // Without an element name, a delete that lists an id wins over a filled modify, and an add with
  // nothing but a space still counts as an add. A command with form fields has no action, but
  // isn't empty either.
  it.each([
    [adding('<square/>'), undefined, 'add', false],
    [adding('<square/>'), 'text', '', false],
    [command('<add> </add><modify/><delete/>'), undefined, 'add', false],
    [command('<add/><modify><text/></modify><delete/>'), 'text', 'modify', false],
    [command('<add/><modify><text/></modify><delete><id>a</id></delete>'), undefined, 'delete', false],
    [
      command('<fields><field name="f"><value>x</value></field></fields><add/><modify/><delete/>'),
      undefined,
      '',
      false,
    ],
    [command('<add/><modify/><delete/>'), undefined, '', true],
    ['nonsense', undefined, '', true],
  ])('finds the action of %s for %s: %s', (xfdf, elementName, action, isEmpty) => {
    expect(PDFCore.getActionFromXfdf(xfdf, elementName)).toBe(action);
    expect(PDFCore.isEmptyAnnotation(xfdf)).toBe(isEmpty);
  });

  // The offset is subtracted to get UTC: 03:04:05 at +07'00' is 20:04:05 on the day before, and at
  // -05'30' it is 08:34:05. A date without an offset is read as UTC, and one without the "D:"
  // prefix is not read at all.
  it.each([
    ['D:20240102030405Z', '2024-01-02T03:04:05.000Z'],
    ["D:20240102030405+07'00'", '2024-01-01T20:04:05.000Z'],
    ["D:20240102030405-05'30'", '2024-01-02T08:34:05.000Z'],
    ['D:20240102030405', '2024-01-02T03:04:05.000Z'],
    ['20240102030405', undefined],
    ['', undefined],
  ])('reads the date %s', (date, moment) => {
    const xfdf = adding(`<text date="${date}"/>`);
    expect(PDFCore.getDateFromXfdf(xfdf)?.toISOString()).toBe(moment);
  });

  it('returns an invalid date for too few digits', () => {
    // Tells an invalid Date from a missing one: for undefined, the optional call would give
    // undefined, which is not NaN. toISOString can't be used here, because it throws for an
    // invalid Date.
    expect(PDFCore.getDateFromXfdf(adding('<text date="D:2024Z"/>'))?.getTime()).toBeNaN();
  });

  // The styled comment comes first, then the preview, then the plain contents. Values that aren't
  // strings are passed over, and an empty attribute counts as no custom data. Broken JSON gives
  // undefined, even though plain contents exist.
  it.each([
    [bytes({ styledComment: '<b>styled</b>', 'trn-annot-preview': 'words' }), '<b>styled</b>'],
    [bytes({ 'trn-annot-preview': 'words' }), 'words'],
    [bytes({ other: 1 }), 'plain'],
    [bytes({ styledComment: 5, 'trn-annot-preview': ['words'] }), 'plain'],
    ['<trn-custom-data bytes=""/>', 'plain'],
    ['<trn-custom-data bytes="{broken"/>', undefined],
  ])('returns the content of a comment with %s', (customData, content) => {
    expect(PDFCore.getCommentContent(adding(`<text><contents>plain</contents>${customData}</text>`))).toBe(content);
  });

  it('lists the ids of deleted annotations', () => {
    const xfdf = command('<add/><modify/><delete><id>a</id><id>b</id></delete>');
    expect(PDFCore.getDeletedIdsFromXfdf(xfdf)).toEqual(['a', 'b']);
    // One command can delete several annotations. Each id gets its own entry, and both entries
    // carry the text of the whole command.
    expect(PDFCore.parseXfdf(xfdf, 'delete')).toEqual([
      { xfdf, annotationId: 'a' },
      { xfdf, annotationId: 'b' },
    ]);
  });
});

describe('building commands', () => {
  beforeAll(() => setUpXfdfToolkit({ getCurrentEmail: () => 'bob@example.com' }));

  const answer = '<p>Yes &amp; <b>no</b></p><p><br></p><p>Maybe</p>';
  // A function, because the body of describe runs before beforeAll. A reply built right here would
  // be created before the toolkit knows the current email.
  const reply = () => PDFCore.createReplyXfdf(comment, answer, 'root', 'add') ?? '';

  it('creates a hidden reply on the page of its comment', () => {
    const element = elementOf(reply());
    expect(PDFCore.getAttributeFromAnnotionNode(element, 'name')).toMatch(/^[0-9A-F]{8}-[0-9A-F]{4}-4/);
    // The paragraph with only a line break becomes one empty line, hence two newlines before
    // "Maybe". The formatting is gone from the contents, but the ampersand stays escaped because
    // this is XML text.
    expect(reply()).toContain('<contents>Yes &amp; no\n\nMaybe</contents>');
    const attributes = ['page', 'title', 'inreplyto', 'flags', 'statemodel', 'color'];
    // The page and color come from the comment, the title from the email given in the setup, and
    // inreplyto from the id passed in. "hidden" is put in front of the flag "print".
    expect(attributes.map((name) => PDFCore.getAttributeFromAnnotionNode(element, name))).toEqual([
      '2',
      'bob@example.com',
      'root',
      'hidden,print',
      'Review',
      '#FF0000',
    ]);
    // The formatted answer survives next to the plain contents, so reading the reply returns
    // exactly what was passed in.
    expect(PDFCore.getCommentContent(reply())).toBe(answer);
    expect(PDFCore.parseXfdf(reply(), 'add')).toHaveLength(1);
  });

  it('names the thread of a reply in its deletion', () => {
    const removal = PDFCore.generateDeleteXfdfCommand(reply(), 'gone');
    // The deleted reply itself is gone from the command, so an extra text element carries the id
    // of its thread. Deleting the first comment of a thread writes no such element, as the next
    // check shows.
    expect(removal).toMatch(/<text inreplyto="root"\/><delete><id date="D:\d{14}Z">gone<\/id><\/delete>/);
    expect(PDFCore.generateDeleteXfdfCommand(comment, 'root')).not.toContain('<text');
    expect(PDFCore.isDeleteXfdfCommand(removal)).toBe(true);
    // A deletion with an empty id names no annotation, so it doesn't count as a delete command.
    expect(PDFCore.isDeleteXfdfCommand(PDFCore.generateDeleteXfdfCommand(comment, ''))).toBe(false);
  });

  it('resolves and reopens a thread', () => {
    const resolved = PDFCore.toggleResolveCommentWithAction(comment, 'Completed', 'modify');
    expect(PDFCore.getActionFromXfdf(resolved)).toBe('modify');
    expect([PDFCore.getAttributeFromXfdf(resolved, 'state'), PDFCore.checkIsHiddenComment(resolved)]).toEqual([
      'Completed',
      true,
    ]);
    // Reopening must take "hidden" out of the flags again. The exact comparison with "print" would
    // also catch a leftover comma.
    const reopened = PDFCore.toggleResolveCommentWithAction(resolved, 'None', 'modify');
    expect(PDFCore.getAttributeFromXfdf(reopened, 'flags')).toBe('print');
  });

  // Between two changes the later date wins. If the date from the year 9999 were kept or
  // respected, the resolved thread would count as superseded by its own earlier state.
  it.each(['', 'D:99991231235959Z'])('sets the current date when it resolves a thread with the date "%s"', (date) => {
    const before = adding(`<text name="u" page="0" date="${date}"/>`);
    const resolved = PDFCore.toggleResolveCommentWithAction(before, 'Completed', 'modify');
    expect(PDFCore.getDateFromXfdf(resolved)?.getFullYear()).toBe(new Date().getUTCFullYear());
    expect(isSuperseded(resolved, before)).toBe(false);
  });

  it('replaces the content, and keeps the custom data of other programs', () => {
    const xfdf = adding(`<highlight name="h" page="0"><contents>old</contents>${bytes({ own: 1 })}</highlight>`);
    // The annotation arrives under add and is read back under modify, so the function also moves
    // it to the requested action. The custom data gains the styled comment without losing "own".
    const written = PDFCore.addContentToXfdf('<i>new</i>', xfdf, 'modify', 'highlight');
    expect(PDFCore.getCustomDatasFromXfdf(written, 'modify')).toEqual({ own: 1, styledComment: '<i>new</i>' });
    expect(written).toContain('<contents>new</contents>');
    expect(written).not.toContain('old');
    // No text element exists in the command, so it comes back unchanged.
    expect(PDFCore.addContentToXfdf('x', xfdf, 'modify', 'text')).toBe(xfdf);
  });

  it('wraps a single annotation in a command', () => {
    const built = PDFCore.buildExportXfdfCommandProps('<stamp name="s" page="1"/>', 'modify');
    expect(PDFCore.getAnnotationIdFromXfdf(built?.xfdfCommand ?? '', 'modify', 'stamp')).toBe('s');
    expect(PDFCore.buildExportXfdfCommandProps('broken', 'modify')).toBeUndefined();
    // Unreadable XML is an expected input and gives undefined, whereas an unknown action name
    // raises an error.
    expect(() => PDFCore.buildExportXfdfCommandProps('<stamp/>', 'move')).toThrow('Cannot get action node');
  });

  it('prepares a command for the viewer', () => {
    const xfdf = adding('<widget><value/></widget><widget/><text icon="Draft" __trnAuthorID="x y" page="0"/>');
    const prepared = PDFCore.formatDataAfterAddToViewer(xfdf);
    // The widget with a child gets a generated name of 36 characters, while the empty widget stays
    // as it is. The next check also expects the icon "Draft" to become "Unknown" and the author
    // attribute to disappear.
    expect(prepared).toMatch(/<widget name="[0-9a-f-]{36}">/);
    expect(prepared).toContain('<widget/><text icon="Unknown" page="0"/>');
  });

  it('returns an element whose changes do not affect other callers', () => {
    const xfdf = adding('<ink name="i" page="0"/>');
    // This first read matters: if a parsed document is kept for the same text, it exists from here
    // on. The change to page 5 below must not reach it, so the last read still finds 0.
    expect(PDFCore.getAttributeFromXfdf(xfdf, 'page')).toBe('0');
    const element = PDFCore.getAnnotationNodeFromXfdfCommand(xfdf, 'add') || undefined;
    element?.setAttribute('page', '5');
    expect(PDFCore.getAttributeFromXfdf(xfdf, 'page')).toBe('0');
  });

  it('splits a whole document into commands', () => {
    // The text keeps its own title, and the first ink gets the email as its author. The second ink
    // has no name and appears in neither list.
    const whole = command('<annots><text name="c" title="own"/><ink name="i"/><ink/></annots>');
    const { annotations, comments } = PDFCore.getXfdfFromInitData(whole, 'ann@example.com');
    expect(comments.map(({ xfdf }) => PDFCore.getAuthorEmailFromXfdf(xfdf))).toEqual(['own']);
    expect(annotations.map(({ xfdf }) => PDFCore.getAuthorEmailFromXfdf(xfdf))).toEqual(['ann@example.com']);
  });
});

describe('stamps', () => {
  // Leaving out the data writes no custom data element at all, and an empty string as the picture
  // gives a stamp without an image.
  const stamp = (attributes: string, data?: object, picture = '<imagedata>abc</imagedata>') =>
    `<stamp ${attributes}>${data ? bytes(data) : ''}${picture}</stamp>`;

  // The flags in the custom data outrank the subject: an image flag turns a "Signature" into an
  // ordinary stamp, and a signature flag turns a "Stamp" into a signature. The subject decides
  // only when there is no flag.
  it.each([
    ['subject="Signature"', undefined, true],
    ['subject="Signature"', { pdfcoreImageStamp: 'YES' }, false],
    ['subject="Stamp"', { pdfcoreSignatureStamp: 'YES' }, true],
    ['subject="Stamp"', undefined, false],
  ])('detects whether a stamp with %s and %o is a signature: %s', (attributes, data, isSignature) => {
    const element = elementOf(adding(stamp(attributes, data && { ...data, own: 'kept' })));
    expect(PDFCore.isSignatureNode(element)).toBe(isSignature);
    if (!element) throw new Error('no stamp');
    PDFCore.makeSureStampTypeAvailable(element);
    expect(element.getAttribute('subject')).toBe(isSignature ? 'Signature' : 'Stamp');
    expect(PDFCore.getCustomDatasFromAnnotationNode(element)).toEqual({
      ...(data && { own: 'kept' }),
      [isSignature ? 'pdfcoreSignatureStamp' : 'pdfcoreImageStamp']: 'YES',
    });
  });

  it('finds the stamps whose image is not uploaded', () => {
    // Stamp a occurs twice, and the version under modify must win. Stamp b has a remote id, c has
    // a negative page and d has no image, so they are left out. The empty remote id of e counts as
    // not uploaded.
    const xfdf = command(
      `<add>${stamp('name="a" page="0" title="old"')}${stamp('name="b" page="0"', { remoteId: 'r' })}</add>
       <modify>${stamp('name="a" page="0" title="new"')}${stamp('name="c" page="-1"')}${stamp('name="d" page="0"', {}, '')}${stamp('name="e" page="0"', { remoteId: '' })}</modify>`,
    );
    const found = PDFCore.findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommands([xfdf]);
    expect(Object.keys(found)).toEqual(['a', 'e']);
    expect(found.a).toContain('new');
  });

  it('replaces the image data with a URL', () => {
    const xfdf = command(`<add/><modify>${stamp('name="a" page="0"')}</modify><delete/>`);
    const replaced = PDFCore.replaceBase64DataByUrl(xfdf, 'https://x/?a=1&b=2') ?? '';
    // The ampersand in the URL must be escaped when written and restored when read, or the address
    // would change on the way.
    expect(PDFCore.getBase64FromXfdf(replaced)).toBe('https://x/?a=1&b=2');
    expect(PDFCore.getAnnotationIdFromXfdf(replaced, 'add', 'stamp')).toBe('a');
    // The stamp came from modify, which is now empty. The old add was removed and a new one
    // appended, so it stands last.
    expect(replaced).toContain('<modify/><delete/><add>');
    expect(PDFCore.replaceBase64DataByUrl(comment, 'x')).toBeUndefined();
  });
});

describe('comment maps', () => {
  const replyTo = (root: string, id: string, page = 2) => ({
    annotationId: id,
    xfdf: adding(
      `<text name="${id}" page="${page}" inreplyto="${root}" subject="Comment"><contents>${id}</contents></text>`,
    ),
  });
  const root = { annotationId: 'root', xfdf: comment };

  it('keeps the replies of a comment when the comment changes', () => {
    const changed = { annotationId: 'root', xfdf: comment.replace('Hi', 'Ho') };
    // The reply r2 is dropped because its comment isn't in the map. The changed root arrives after
    // r1 and must not reset the replies collected so far.
    const map = PDFCore.mergeAnnotationList({}, [root, replyTo('root', 'r1'), replyTo('missing', 'r2'), changed]);
    expect(Object.keys(map)).toEqual(['root']);
    expect(map.root).toMatchObject({
      commentContent: 'Ho',
      email: 'ann@example.com',
      pageNumber: 2,
      isComplete: false,
    });
    expect(Object.keys(map.root.replyLists)).toEqual(['r1']);
  });

  it('ignores deletions and form fields', () => {
    const map = PDFCore.mergeAnnotationList({}, [root]);
    const removal = PDFCore.generateDeleteXfdfCommandWithAnnotId('root');
    const field = command('<fields><field name="f"><value>x</value></field></fields><add/><modify/><delete/>');
    expect(PDFCore.mergeAnnotations(map, { annotationId: 'root', xfdf: removal })).toEqual(map);
    expect(PDFCore.mergeAnnotations(map, { annotationId: 'f', xfdf: field })).toEqual(map);
  });

  // The color attribute is preferred. Without it, free text falls back to TextColor or to the
  // color in its default style.
  it.each([
    ['<freetext name="a" page="0" TextColor="#112233"/>', '#112233'],
    ['<freetext name="a" page="0"><defaultstyle>font: 12pt;color:#445566;</defaultstyle></freetext>', '#445566'],
    ['<freetext name="a" page="0" color="#778899" TextColor="#112233"/>', '#778899'],
  ])('finds the color of %s', (element, color) => {
    expect(PDFCore.mergeAnnotations({}, { annotationId: 'a', xfdf: adding(element) }).a.color).toBe(color);
  });

  describe('when pages change', () => {
    // Puts a square with one reply on each page, so a page change has to update both the record
    // and its nested reply.
    const mapOn = (...pages: number[]) =>
      PDFCore.mergeAnnotationList(
        {},
        pages.flatMap((page) => [
          { annotationId: `p${page}`, xfdf: adding(`<square name="p${page}" page="${page}"/>`) },
          replyTo(`p${page}`, `r${page}`, page),
        ]),
      );

    // Indexes start at 0. Blank pages apply in ascending order: page 9 becomes 10 through the one
    // at 2, and then 11 through the one at 10; in the given order it would end at 10. A move names
    // the page to insert before, so page 0 moved to 3 lands at 2. Moving to the next index swaps
    // the two pages, and -1 means the front. The inserted file adds 5 - 2 = 3 pages, which moves
    // page 1 to 4.
    it.each([
      ['a deletion', [0, 2, 5], PDFCore.deletePageFromAnnotationDetails, [2], [0, undefined, 4]],
      ['inserted blank pages', [1, 3, 9], PDFCore.addBlankPageFromAnnotationDetails, [[10, 2]], [1, 4, 11]],
      ['a move down', [0, 1, 2, 3], PDFCore.movePageFromAnnotationDetails, [0, 3], [2, 0, 1, 3]],
      ['a move by one page', [2, 3], PDFCore.movePageFromAnnotationDetails, [2, 3], [3, 2]],
      ['a move to the front', [0, 2], PDFCore.movePageFromAnnotationDetails, [2, -1], [1, 0]],
      ['an inserted file', [0, 1], PDFCore.fileAddedFromAnnotationDetails, [2, 5, 1], [0, 4]],
    ])('updates the page of annotations after %s', (_case, pages, change, values, expected) => {
      const before = mapOn(...pages);
      // The functions in the table take different parameters, so the cast is needed to call them
      // with a list of values.
      const after = (change as (...given: unknown[]) => typeof before)(before, ...values);
      expect(pages.map((page) => after[`p${page}`].pageNumber)).toEqual(expected);
      for (const record of Object.values(after)) {
        const [reply] = Object.values(record.replyLists);
        const written = [record, reply].map(({ xfdf }) => PDFCore.getAttributeFromXfdf(xfdf, 'page'));
        // The number in the record and the page attribute in the text must not drift apart. On a
        // deleted page the record stays in the map, with an undefined number and no page in its
        // text.
        expect(written).toEqual(Array(2).fill(record.pageNumber === undefined ? '' : String(record.pageNumber)));
        expect(reply.pageNumber).toBe(record.pageNumber);
      }
      // Built anew from the same pages, the map shows that the change left its input untouched.
      expect(before).toEqual(mapOn(...pages));
    });

    it('removes commands without any annotations left', () => {
      const items = [0, 1].map((page) => ({
        annotationId: `p${page}`,
        xfdf: adding(`<ink name="p${page}" page="${page}"/>`),
      }));
      // Dropping the first group removes page 0. Its command is then empty and leaves the list,
      // and the annotation of page 1 moves to page 0.
      const left = PDFCore.manipulatePageFromAnnotationList(items, (groups) => groups.slice(1));
      expect(left.map(({ annotationId, xfdf }) => [annotationId, PDFCore.getAttributeFromXfdf(xfdf, 'page')])).toEqual([
        ['p1', '0'],
      ]);
    });
  });
});
