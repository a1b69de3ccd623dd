import type { ComponentType } from 'react';
import type { DocumentViewProps } from '@/viewer-bridge/document-view/documentViewProps';
import type { ViewerEventName } from '@/viewer-bridge/document-view/viewerEvents';
import type { ImportCallbacks } from '@/viewer-bridge/document-view/viewerOperations';
import type { ViewerContextValue } from '@/viewer-bridge/ViewerContext';
import type { ViewerSession } from './ViewerSession';

type ViewerEventHandlers = Pick<DocumentViewProps, ViewerEventName | keyof ImportCallbacks>;

/** One thing that can be done with an open document. */
export interface ViewerFeature {
  /** What it does when the viewer tells of an event. */
  eventHandlers?: ViewerEventHandlers;
  /** What the panels inside the viewer may use. */
  contextValues?: Partial<ViewerContextValue>;
  /** What it draws over the document. */
  Overlay?: ComponentType<{ session: ViewerSession }>;
}

/** Made once for each open document. */
export type CreateViewerFeature = (session: ViewerSession) => ViewerFeature;
