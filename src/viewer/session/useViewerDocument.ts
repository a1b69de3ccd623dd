/*
 * Rerenders a component when a top-level field of its viewer's document changes.
 */
import { shallowEqual } from 'react-redux';
import { useAppSelector } from '@/state/storeHooks';
import type { OpenViewer } from './OpenViewer';

export const useViewerDocument = (viewer: OpenViewer) => useAppSelector(() => viewer.document, shallowEqual);
