/*
 * Tests how a session catches up after a lost connection, with a fake service standing for what
 * was stored meanwhile. One test covers annotations, including a change that arrives during the
 * request; the table covers page steps and a replaced file.
 */
import { setDocumentDetail } from '@/state/document/documentSlice';
import { FakeService } from '../../jest/featureStore';
import { openSession, xfdf } from '../../jest/viewerSession';
import { catchUp } from './catchUp';

const service = new FakeService();
/**
 * The color is there to give the same annotation a different content.
 */
const mark = (id: string, color = 'red') => ({
  annotationId: id,
  xfdf: xfdf(`<add><ink name="${id}" page="0" color="${color}"/></add>`),
});
const removal = (id: string) => ({ annotationId: id, xfdf: xfdf(`<delete><id>${id}</id></delete>`) });

it('takes up what was missed, removals too, but nothing older than what came meanwhile', async () => {
  const { session, store, viewer } = await openSession();
  session.hasFirstImport = true;
  store.dispatch(setDocumentDetail({ _id: 'doc', newAnnotations: [mark('same'), mark('changed')] }));
  session.noticeChange('justDrawn', mark('justDrawn').xfdf, false);
  // Moves the clock a second ahead and stops it. 'justDrawn' is thus older than the request, so
  // the stored removal wins over it. 'newer', noticed below, gets the very time of the request and
  // still counts as newer, because catchUp compares with >=.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000);
  service.answer({
    getAnnotations: { getAnnotations: [mark('same'), mark('changed', 'blue'), removal('justDrawn'), mark('newer')] },
  });

  const done = catchUp(session, 'doc');
  await Promise.resolve();
  session.noticeChange('newer', removal('newer').xfdf, true);
  await done;

  const [[commands]] = viewer.told('importAnnotationCommand') as [string[]][];
  // Reads the ids from add and delete commands alike. 'same' is left out because its content is
  // already known, 'newer' because it was overtaken during the request.
  expect(commands.map((command) => /(?:name="|<id>)(\w+)/.exec(command)?.[1])).toEqual(['changed', 'justDrawn']);
  expect(Object.keys(store.getState().viewer.normalAnnotationsObject).sort()).toEqual(['changed']);
});

// The columns are the title, the ids of the stored steps, the stored file size, the expected
// number of imports and whether the session becomes outdated.
it.each([
  ['steps that were missed', ['a', 'b'], 1, 1, false],
  ['nothing twice', ['a'], 1, 0, false],
  ['a new file, for which it must be opened anew', [], 2, 0, true],
])('takes up %s', async (_what, storedSteps, size, imported, isOutdated) => {
  const step = (changeId: string) => ({ type: 'ROTATE_PAGE', changeId, option: { rotatePages: [1] } });
  // The session opens with step 'a' and size 1. Stored steps 'a' and 'b' therefore leave one to
  // import, 'a' alone leaves none, and size 2 marks the session as outdated without an import.
  const { session, viewer } = await openSession({ size: 1, manipulationStep: JSON.stringify([step('a')]) });
  session.hasFirstImport = true;
  const document = { _id: 'doc', size, manipulationStep: JSON.stringify(storedSteps.map(step)) };
  service.answer({ document: { document }, getAnnotations: { getAnnotations: [] } });
  await catchUp(session, 'doc');
  expect(viewer.told('importManipulationSteps')).toHaveLength(imported);
  expect(session.isOutdated).toBe(isOutdated);
});
