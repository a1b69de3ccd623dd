import { PdfEngineFrame } from '@/platform/PdfEngineFrame';
import { DocType } from '@/state/document/documentEnums';
import type { RootState } from '@/state/rootReducer';
import { useAppSelector } from '@/state/storeHooks';

const isAnyListShown = ({ document }: RootState) =>
  Object.values(DocType).some((type) => document[type].hasFirstLoaded);

export const ViewerEngine = () => <PdfEngineFrame isListShown={useAppSelector(isAnyListShown)} />;
