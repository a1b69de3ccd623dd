/*
 * Ties one `ViewerSession` to the lifetime of a component and returns what is needed to render the
 * viewer. The session and its joined features are made on the first render; after that,
 * observables of the session trigger new renders. The context merges fixed feature values with
 * those live values.
 */
import { useMemo, useState } from 'react';
import { useObservable } from '@/platform/basics/observableValue';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { emptyViewerContext, type ViewerContextValue } from '@/viewer-bridge/ViewerContext';
import type { ViewerParams } from './session/openingParams';
import { useViewerDocument } from './session/useViewerDocument';
import { ViewerSession } from './session/ViewerSession';
import { useViewerLifecycle } from './useViewerLifecycle';
import { joinFeatures } from './viewerFeatures';

/** Creates the session of an open document, and combines the viewer's features. */
export function useViewer(params: ViewerParams) {
  const screen = useScreenKey();
  // The initializer runs only for the first render, so later `params` don't reach the session.
  // `roleOfDocument` is read from the current ones below.
  const [session] = useState(() => new ViewerSession(params, screen));
  const [{ eventHandlers, contextValues, overlays }] = useState(() => joinFeatures(session));
  useViewerLifecycle(session);

  const { roleOfDocument } = params;
  const suggestions = useObservable(session.comments.mentionCandidates);
  const annotation = useObservable(session.comments.drawnComment);
  const document = useViewerDocument(session.viewer);
  // Later spreads win: live values replace those of features, which replace the empty defaults.
  const context = useMemo<ViewerContextValue>(
    () => ({ ...emptyViewerContext, ...contextValues, document, roleOfDocument, suggestions, annotation }),
    [contextValues, document, roleOfDocument, suggestions, annotation],
  );
  const isPanelOpen = useObservable(session.comments.requestedThread) !== undefined;
  // The hook stands before `&&` so that it runs on every render, as React requires.
  const isCoveredBelow = !useCheckIsWindowTablet() && isPanelOpen;
  const { viewer } = session;
  return { viewer, password: useObservable(viewer.password), context, eventHandlers, overlays, isCoveredBelow };
}
