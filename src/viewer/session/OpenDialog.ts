import type { ReactNode } from 'react';
import type { ObservableValue } from '@/platform/basics/observableValue';

/** Renders a dialog on top of the document, which calls `onClosed` once it has disappeared. */
export type RenderDialog = (onClosed: () => void) => ReactNode;

/** The dialog that is open, if any. */
export type OpenDialog = ObservableValue<RenderDialog | undefined>;
