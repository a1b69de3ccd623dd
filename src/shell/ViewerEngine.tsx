import { useContext, useEffect } from 'react';
import { DeepLinkContext } from '@/links/DeepLinkProvider';
import { PdfEngineFrame } from '@/platform/webViews/PdfEngineFrame';
import { DocType } from '@/state/document/documentEnums';
import { RouteName } from '@/state/navigation/routeName';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { prepareScreens } from './lazyScreen';

const isAnyListShown = ({ document }: RootState) =>
  Object.values(DocType).some((type) => document[type].hasFirstLoaded);

/** Loads PDFium and the other screens after the first document list, or at once if a document link is pending. */
export function ViewerEngine() {
  const isListShown = useAppSelector(isAnyListShown);
  const { deepLinksState } = useContext(DeepLinkContext);
  const isDocumentNext = deepLinksState.some(({ id }) => id === RouteName.DOCUMENT_LOADING);
  const isNeeded = isListShown || isDocumentNext;
  useEffect(() => {
    if (isNeeded) void prepareScreens();
  }, [isNeeded]);
  return <PdfEngineFrame isListShown={isListShown} isDocumentNext={isDocumentNext} />;
}
