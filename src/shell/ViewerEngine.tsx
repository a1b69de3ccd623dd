import { useContext, useEffect } from 'react';
import { DeepLinkContext } from '@/links/DeepLinkProvider';
import { PdfEngineFrame } from '@/platform/PdfEngineFrame';
import { DocType } from '@/state/document/documentEnums';
import { RouteName } from '@/state/navigation/routeName';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { prepareScreens } from './lazyScreen';

const isAnyListShown = ({ document }: RootState) =>
  Object.values(DocType).some((type) => document[type].hasFirstLoaded);

/**
 * What follows the first list of documents: the engine for opening one, and the code of the other screens. A link to a
 * document, which waits until the session has been checked, has them begin at once.
 */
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
