import { useEffect } from 'react';
import { PdfEngineFrame } from '@/platform/PdfEngineFrame';
import { DocType } from '@/state/document/documentEnums';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';
import { prepareScreens } from './lazyScreen';

const isAnyListShown = ({ document }: RootState) =>
  Object.values(DocType).some((type) => document[type].hasFirstLoaded);

/** What follows the first list of documents: the engine for opening one, and the code of the other screens. */
export function ViewerEngine() {
  const isListShown = useAppSelector(isAnyListShown);
  useEffect(() => {
    if (isListShown) void prepareScreens();
  }, [isListShown]);
  return <PdfEngineFrame isListShown={isListShown} />;
}
