/*
 * Connects one record of a document list to the component that draws it. The record, the current
 * user and the state from `useDocumentItem` are turned into display props, which then go to a tile
 * in the grid layout or to an entry in the list layout. Neither of these receives the record
 * itself.
 */
import { memo, useCallback } from 'react';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { DocumentEntry } from './DocumentEntry';
import { DocumentTile } from './DocumentTile';
import type { DocumentCardProps } from './documentCardProps';
import { formatDay } from './formatDay';
import { useDocumentItem } from './useDocumentItem';
import { useOwnerName } from './useOwnerName';

interface DocumentItemProps {
  data: DocumentData;
  /** Column width from `useDocumentColumns`. */
  widthItem: number;
  openMenu: (document: DocumentData) => void;
  index: number;
  numColumns: number;
}

/** A document in a list, shown as a row or a grid tile. */
export const DocumentItem = memo(function DocumentItem({
  data,
  widthItem,
  openMenu,
  index,
  numColumns,
}: DocumentItemProps) {
  const userId = useAppSelector(getCurrentUserId);
  const { press, longPress, isSelected, isMultipleMode, isGrid, currentDocType } = useDocumentItem(data);
  // Stays the same function until `openMenu` or `data` changes. A new one on each render would
  // defeat the `memo` around `DocumentTile`.
  const pressMenu = useCallback(() => openMenu(data), [openMenu, data]);

  // `useOwnerName` is a hook called inside this literal, so the object has to be built on every
  // render, before any conditional return.
  const look: DocumentCardProps = {
    name: getNameWithoutTypeFile(data.name),
    ownerName: useOwnerName(data),
    date: formatDay(data.lastAccess),
    service: data.service,
    thumbnail: data.thumbnail,
    isStarred: !!userId && !!data.listUserStar?.includes(userId),
    isSelected,
    isMultipleMode,
    onPress: press,
    onLongPress: longPress,
    onPressMenu: pressMenu,
  };
  const alertDot = { docId: data._id, isNew: !!data.newUpload, currentDocType };
  // Tiles need to know whether they start a row: with 3 columns, indexes 0, 3 and 6 do.
  return isGrid ? (
    <DocumentTile {...look} {...alertDot} widthItem={widthItem} isFirstColumn={index % numColumns === 0} />
  ) : (
    <DocumentEntry {...look} {...alertDot} />
  );
});
