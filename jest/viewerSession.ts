/*
 * Opens a real `ViewerSession` for tests, over a fake viewer and the store of `startFeature`. What
 * the session asks of the viewer lands in a recording proxy, which answers from a table by
 * operation name. Annotation changes that the session schedules for merging go straight into the
 * store, where a test can read them.
 */
import { updateViewerDocument } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { AnnotationExporter } from '@/viewer/annotations/annotationExport';
import type { ViewerParams } from '@/viewer/session/openingParams';
import { ViewerSession } from '@/viewer/session/ViewerSession';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/documentViewOperations';
import { startFeature } from './featureStore';

type Answers = Record<string, unknown>;

/** Creates a mock viewer that records all calls and returns the given values. */
function createFakeViewer(answers: Answers) {
  const calls: [string, ...unknown[]][] = [];
  const operations = new Proxy({} as DocumentViewOperations, {
    // Resolving a promise with this proxy looks up `then` on it. If that returned a function, the
    // promise would wait for it forever.
    get: (_target, name: string) =>
      name === 'then'
        ? undefined
        : async (...given: unknown[]) => {
            calls.push([name, ...given]);
            // An operation without an answer resolves to undefined, and an Error makes it reject.
            const answer = answers[name];
            if (answer instanceof Error) throw answer;
            return answer;
          },
  });
  // After `zoom(2)` and `zoom(3)`, `told('zoom')` returns [[2], [3]].
  const argumentsOf = (name: string) => calls.filter(([called]) => called === name).map(([, ...given]) => given);
  return { operations, calls, told: argumentsOf };
}

export const xfdf = (content: string) =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">${content}</xfdf>`;

/** Opens a document in a mock viewer, with the signed-in user of `startFeature`. */
export async function openSession(document: DocumentDetail = {}, answers: Answers = {}) {
  const store = await startFeature(function* nothing() {});
  const viewerId = 'viewer';
  const stored = { _id: 'doc', service: 's3', roleOfDocument: 'EDITOR', remoteId: 'r' };
  // `document` is spread last, so a test can override these defaults, such as the role.
  store.dispatch(updateViewerDocument({ viewerId, ...stored, ...document }));
  const viewer = createFakeViewer(answers);
  const session = new ViewerSession({ viewerId, parentId: '' } as ViewerParams);
  const { annotations, comments, pages } = session;
  jest
    .spyOn(annotations.merges, 'schedule')
    .mockImplementation((changes) => void store.dispatch(mergeCommentsObject({ annotations: changes })));
  // The viewer and the verified flag are set before the queue starts, so its work finds both in
  // place.
  session.viewer.current = viewer.operations;
  pages.isFileVerified = true;
  pages.startQueue();
  return { store, session, viewer, exporter: new AnnotationExporter(annotations, comments) };
}
