import type { ReactNode } from 'react';
import type { ImportCallbacks } from '@/viewer-bridge/document-view/documentViewOperations';
import type { DocumentViewProps } from '@/viewer-bridge/document-view/documentViewProps';
import type { ViewerEventName } from '@/viewer-bridge/document-view/viewerEvents';
import type { ViewerContextValue } from '@/viewer-bridge/ViewerContext';
import type { ViewerSession } from './ViewerSession';

type ViewerEventHandlers = Pick<DocumentViewProps, ViewerEventName | keyof ImportCallbacks>;

/** A feature of the viewer, such as sharing or bookmarks. */
export interface ViewerFeature {
  eventHandlers?: ViewerEventHandlers;
  /** Available to components in the viewer through `ViewerContext`. */
  contextValues?: Partial<ViewerContextValue>;
  /** Rendered on top of the document. */
  overlay?: ReactNode;
}

/** Called once for each open document. */
export type CreateViewerFeature = (session: ViewerSession) => ViewerFeature;
