/*
 * Turns the entries that useDocumentActions builds for one document into a plain array of rows,
 * handing the sheet's close function on so that the entries can use it.
 */
import type { DocumentData } from '@/state/records';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { useDocumentActions } from './useDocumentActions';

interface DocumentActionListProps {
  selectedDoc: DocumentData;
  closeModal: BottomSheetHandle['close'];
}

export const DocumentActionList = ({ selectedDoc, closeModal }: DocumentActionListProps) =>
  useDocumentActions(selectedDoc, closeModal).map((item, index) => (
    <SelectorItem key={item.id} item={item} index={index} />
  ));
