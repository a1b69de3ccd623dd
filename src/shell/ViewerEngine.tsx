import { useContext, useEffect } from 'react';
import { DeepLinkContext } from '@/links/DeepLinkProvider';
import { preparePageFrame } from '@/platform/webViews/PageFrame';
import { PdfEngineFrame } from '@/platform/webViews/PdfEngineFrame';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { DocType } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { prepareScreens } from './lazyScreen';

const isAnyListShown = ({ document }: RootState) =>
  Object.values(DocType).some((type) => document[type].hasFirstLoaded);

/** Starting the viewer earlier would delay the screen that has just opened. */
const PREPARE_DELAY_MS = 500;

function prepareViewer(isDocumentNext: boolean) {
  if (preparePageFrame(isDocumentNext)) NavigationService.prepare(RouteName.VIEWER);
}

/**
 * Loads the other screens and a viewer for the next document: after the first document list and after each document, or
 * at once if a document is about to open.
 */
export function ViewerEngine() {
  const currentScreen = useAppSelector(getCurrentScreenState);
  const isListShown = useAppSelector(isAnyListShown);
  const { deepLinksState } = useContext(DeepLinkContext);
  const isDocumentNext =
    currentScreen === RouteName.DOCUMENT_LOADING || deepLinksState.some(({ id }) => id === RouteName.DOCUMENT_LOADING);
  const isViewerIdle = isListShown && currentScreen !== RouteName.VIEWER;
  const isNeeded = isListShown || isDocumentNext;
  useEffect(() => {
    if (isNeeded) void prepareScreens();
  }, [isNeeded]);
  useEffect(() => {
    if (isDocumentNext) prepareViewer(true);
    if (isDocumentNext || !isViewerIdle) return;
    const timer = setTimeout(() => prepareViewer(false), PREPARE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isDocumentNext, isViewerIdle]);
  return <PdfEngineFrame />;
}
