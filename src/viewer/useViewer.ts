import { useMemo, useState } from 'react';
import { useObservable } from '@/platform/observableValue';
import { emptyViewerContext, type ViewerContextValue } from '@/viewer-bridge/ViewerContext';
import type { ViewerParams } from './opening/openingParams';
import { useViewerLife } from './useViewerLife';
import { ViewerSession } from './ViewerSession';
import { joinFeatures } from './viewerFeatures';

/** The controller of one open document: a session for its whole life, and what the features make of it. */
export function useViewer(params: ViewerParams) {
  const [session] = useState(() => new ViewerSession(params));
  const [{ answers, lends, layers }] = useState(() => joinFeatures(session));
  useViewerLife(session);

  const { roleOfDocument } = params;
  const suggestions = useObservable(session.mentionable);
  const annotation = useObservable(session.drawnComment);
  const context = useMemo<ViewerContextValue>(
    () => ({ ...emptyViewerContext, ...lends, roleOfDocument, suggestions, annotation }),
    [lends, roleOfDocument, suggestions, annotation],
  );
  return { session, password: useObservable(session.password), context, answers, layers };
}
