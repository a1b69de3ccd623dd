/*
 * Turns the entries that useFolderActions builds for one folder into a plain array of rows, keyed
 * by entry id, and hands the sheet's close function on to them.
 */
import type { FolderData } from '@/state/records';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { SelectorItem } from '@/ui/components/SelectorItem';
import { useFolderActions } from './useFolderActions';

interface FolderActionListProps {
  selectedFolder: FolderData;
  closeModal: BottomSheetHandle['close'];
}

export const FolderActionList = ({ selectedFolder, closeModal }: FolderActionListProps) =>
  useFolderActions(selectedFolder, closeModal).map((item, index) => (
    <SelectorItem key={item.id} item={item} index={index} />
  ));
