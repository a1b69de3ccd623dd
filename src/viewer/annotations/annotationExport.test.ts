/*
 * Runs the exporter and the form field handler in an opened session, with a fake service that
 * records what would go to the server. The tests then compare the emitted events, the store and
 * the comment dialogs with what the user did. They read the results right after the call, without
 * waiting, so they also fix that sending starts synchronously. The list of emitted events is
 * shared by the whole file and emptied before each test.
 */
import { signOut } from '@/state/authentication/authenticationSlice';
import { confirmUpdatingAnnotationOfAnother } from '@/state/document/documentSlice';
import { PDFCore } from '@/xfdf/pdfCore';
import { FakeService, user } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { changeOutbox } from '../outbox/changeOutbox';
import { onFormFieldValueChanged } from './annotationExport';

const service = new FakeService();
/**
 * Drops the event names but keeps the payloads of every event, so a mention email counts in the
 * indexes too. It is a function because the list has to be read after the export.
 */
const sent = () => service.emitted.map(([, payload]) => payload as Record<string, unknown>);

beforeEach(() => {
  // Empties the array in place, so that the service keeps pushing to the list that `sent` reads.
  service.emitted.length = 0;
});

/**
 * The empty `modify` and `delete` elements are kept, as the action is derived from the command
 * when the caller gives none.
 */
const adding = (annotation: string) => xfdf(`<add>${annotation}</add><modify/><delete/>`);
const ann = 'ann@example.com';

it('sends a new annotation with its type, but without its appearance stream', async () => {
  const { exporter, store } = await openSession();
  // The element is a `square`, while the type and the subject sent for it are `Rectangle`.
  const xfdfCommand = adding('<square name="a" page="1"><appearance>stream</appearance></square>');
  exporter.export({ xfdfCommand });
  const [change] = sent();
  expect(change).toMatchObject({
    roomId: 'doc',
    annotationAction: 'add',
    annotationType: 'Rectangle',
    annotationId: 'a',
    userId: user._id,
    comment: { commentInteractionEvent: 'DOCUMENT_COMMENTED' },
  });
  expect(change.xfdf).not.toContain('stream');
  expect(PDFCore.getAttributeFromXfdf(String(change.xfdf), 'subject')).toBe('Rectangle');
  // The page number stays zero-based: `page="1"` is stored as 1. The export has also updated the
  // store itself, without an answer from the server.
  expect(store.getState().viewer.normalAnnotationsObject.a.pageNumber).toBe(1);
});

it.each([
  ['AnnotationCreateStamp', 'Stamp'],
  ['AnnotationCreateSignature', 'Signature'],
])('exports a stamp created with %s as a %s', async (tool, annotationType) => {
  const { exporter } = await openSession();
  // Both cases export the same `stamp` element, so the tool chosen beforehand is what tells a
  // signature from a stamp.
  exporter.onToolChanged({ tool });
  // A given `imageRemoteId` keeps the subject as it is, but the annotation type is still derived
  // from the last tool.
  exporter.export({ xfdfCommand: adding('<stamp name="a" page="0"/>'), imageRemoteId: 'r' });
  expect(sent()).toMatchObject([{ annotationType, imageRemoteId: 'r' }]);
});

it('asks for the text of a new comment before it sends the comment', async () => {
  const { exporter, session, store } = await openSession();
  const xfdfCommand = adding('<text name="a" page="0" subject="Comment"/>');
  exporter.export({ action: 'add', xfdfCommand });
  expect(session.comments.drawnComment.get()).toMatchObject({ action: 'add', xfdfCommand });
  // The draft is neither sent nor merged: the export returns before both steps, and the command
  // waits in `drawnComment`.
  expect([sent(), store.getState().viewer.commentsObject]).toEqual([[], {}]);
});

it('sends each deleted annotation separately, and notifies the other author', async () => {
  const { exporter, session, store } = await openSession();
  const dispatched = jest.spyOn(store, 'dispatch');
  const annotations = ['a', 'b'].map((name) =>
    adding(`<ink name="${name}" page="0" title="${name === 'a' ? ann : user.email}"/>`),
  );
  // The deletion command carries only IDs. The authors must therefore be in the store beforehand,
  // or nobody could be notified.
  session.annotations.merges.schedule(
    annotations.map((annotation, index) => ({ annotationId: 'ab'[index], xfdf: annotation })),
  );
  exporter.export({ xfdfCommand: xfdf('<add/><modify/><delete><id>a</id><id>b</id></delete>') });
  // One command with two IDs leads to two emitted changes, in the order of the IDs.
  expect(sent().map(({ annotationId, annotationAction }) => [annotationId, annotationAction])).toEqual([
    ['a', 'delete'],
    ['b', 'delete'],
  ]);
  expect(store.getState().viewer.normalAnnotationsObject).toEqual({});
  const told = dispatched.mock.calls.map(([action]) => action).filter(confirmUpdatingAnnotationOfAnother.match);
  // Only `a` belongs to somebody else. The signed-in user wrote `b` and gets no notification about
  // it.
  expect(told.map(({ payload }) => payload.authorEmails)).toEqual([[ann]]);
});

it('notifies mentioned users only once, before it sends the reply', async () => {
  const { exporter, session } = await openSession();
  session.comments.mentionCandidates.set([{ _id: 'ann', email: ann }]);
  session.annotations.merges.schedule([
    { annotationId: 'a', xfdf: adding('<text name="a" page="0" subject="Comment"/>') },
  ]);
  // The JSON sits inside an attribute, where a bare quote would end the value.
  const data = JSON.stringify({ styledComment: `@${ann} look` }).replace(/"/g, '&quot;');
  const reply = `<text name="r" page="0" inreplyto="a" subject="Comment"><trn-custom-data bytes="${data}"/></text>`;
  exporter.export({ action: 'add', xfdfCommand: adding(reply) });
  expect(service.emitted.map(([event]) => event)).toEqual(['sendMentionEmail', 'annotationChanged']);
  // The mention email names the root comment `a`, although the mention is in the reply `r`.
  expect(sent()[0]).toMatchObject({ taggedUsers: [ann], annotationId: 'a' });
  expect(sent()[1]).toMatchObject({ comment: { commentInteractionEvent: 'COMMENT_REPLIED' } });

  // The recoloured reply has the same text as before, so it contains a mention but not a new one.
  const moved = xfdf(`<add/><modify>${reply.replace('page="0"', 'page="0" color="#FF0000"')}</modify><delete/>`);
  const removed = xfdf('<add/><modify/><delete><id>r</id></delete>');
  // The order matters: recolour, delete, then restore. After the deletion the store no longer has
  // the text of `r`, so the last step shows that the exporter remembers it by itself.
  for (const xfdfCommand of [moved, removed, adding(reply)]) {
    // Writes the pending merges, so that each export finds the result of the previous one in the
    // store.
    session.annotations.merges.write();
    exporter.export({ xfdfCommand });
  }
  expect(service.emitted.slice(2).map(([event]) => event)).toEqual(Array(3).fill('annotationChanged'));
  // Index 2 is the recolouring, after the email and the reply. `mentionedEmails` still lists the
  // person; it is the separate email that isn't repeated.
  expect(sent()[2]).toMatchObject({ comment: { mentionedEmails: [ann] } });
});

it('sends nothing for a guest', async () => {
  const { exporter, store } = await openSession();
  // The document is already open at this point, so it is the missing user that stops the sending.
  store.dispatch(signOut());
  exporter.export({ xfdfCommand: adding('<ink name="a" page="0"/>') });
  expect(sent()).toEqual([]);
});

// Each row has the field, the expected ID, the expected attributes and the expected value. Page 3
// becomes `page="2"`, the field name serves as ID where there is no `annotationId`, and booleans
// become `Yes` or `Off`.
it.each([
  [{ fieldName: 'agree', fieldValue: true, page: 3 }, 'agree', 'name="agree" page="2"', 'Yes'],
  [{ fieldName: 'agree', fieldValue: false }, 'agree', 'name="agree"', 'Off'],
  [
    { fieldName: 'f"1', fieldValue: 'a < b & c', annotationId: 'w' },
    'w',
    'name="f&quot;1" annotationId="w"',
    'a &lt; b &amp; c',
  ],
])('sends the form field %o', async (field, annotationId, attributes, value) => {
  const { session } = await openSession();
  onFormFieldValueChanged(session.annotations, { fields: [field] });
  expect(sent()).toMatchObject([{ annotationId, roomId: 'doc' }]);
  // The date depends on the clock, so its form is checked first and it is then cut out. The
  // leading space belongs to the pattern, so that the remaining attributes end right before the
  // bracket.
  const date = / date="D:\d{14}Z"/;
  const command = String(sent()[0].xfdf);
  expect(command).toMatch(date);
  expect(command.replace(date, '')).toContain(`<fields><field ${attributes}><value>${value}</value></field></fields>`);
});

it('dates a form field after its stored value, and withdraws an unsent change on undo', async () => {
  // In the future, because the clock of another device is wrong.
  const day = `D:${new Date().getUTCFullYear() + 1}0101`;
  const stored = xfdf(`<fields><field name="a" date="${day}000000Z"><value>1</value></field></fields>`);
  const { session } = await openSession({ newAnnotations: [{ annotationId: 'a', xfdf: stored }] });
  const fields = (fieldValue: string) => ({ fields: [{ fieldName: 'a', fieldValue }] });
  onFormFieldValueChanged(session.annotations, fields('2'));
  // One second after the stored value, not the current time: otherwise the new value would look
  // older than the one it replaces.
  expect(sent()[0].xfdf).toContain(`date="${day}000001Z"`);
  // Makes the outbox answer that the first change was still unsent and is now withdrawn.
  jest.spyOn(changeOutbox, 'withdraw').mockReturnValueOnce(true);
  onFormFieldValueChanged(session.annotations, { ...fields('1'), isUndo: true });
  // Still the one change from before: undoing it sends nothing, and the ID is noted as withdrawn
  // instead.
  expect(sent()).toHaveLength(1);
  expect([...session.annotations.withdrawnIds]).toEqual(['a']);
});

it.each(['VIEWER', 'spectator'])('does not send the form fields of a %s', async (roleOfDocument) => {
  const { session } = await openSession({ roleOfDocument });
  onFormFieldValueChanged(session.annotations, { fields: [{ fieldName: 'a', fieldValue: 'b' }] });
  expect(sent()).toEqual([]);
});
