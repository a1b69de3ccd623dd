/*
 * Builds the props that let a FlatList draw documents as list entries or grid tiles, or as
 * placeholders during a refresh. The layout in the store sets the column count and tile width,
 * which in turn set the row height. Rendering and scroll offsets both build on these values, so
 * they have to change together.
 */
import { useCallback } from 'react';
import { type ListRenderItemInfo, StyleSheet, View } from 'react-native';
import { DocumentMenuService } from '@/services/dialogs/documentMenuService';
import { DocListType } from '@/state/document/documentEnums';
import { getLayout } from '@/state/home/homeSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';
import { EntryBoundary } from '@/ui/components/ErrorBoundary';
import { DocumentItem } from './DocumentItem';
import { DOCUMENT_ENTRY_HEIGHT, documentTileHeight, ROW_GAP } from './rowLayout';
import { SkeletonDocItem } from './SkeletonDocItem';
import { useDocumentColumns } from './useDocumentColumns';

/**
 * Defined outside the hook, like `readId`, so that rows and list get the same function at each
 * render.
 */
const openMenu = (selectedDoc: DocumentData) => DocumentMenuService.open({ selectedDoc });
const readId = ({ _id }: DocumentData) => _id;

interface DocumentRowsOptions {
  /** Offset of the first row. */
  top: number;
  /** Shows placeholders instead of the documents. */
  isRefreshing: boolean;
}

/** Returns the FlatList props that all document lists share: rows, their layout and how many are rendered at once. */
export function useDocumentRows({ top, isRefreshing }: DocumentRowsOptions) {
  const docListType = useAppSelector(getLayout);
  const isGrid = docListType === DocListType.Grid;
  const { numColumns, widthItem } = useDocumentColumns(isGrid);
  // Includes the gap, since rows are placed by multiplying this height. With a `top` of 100 and a
  // height of 80, row 3 starts at 100 + 80 * 3 = 340. A row drawn at another height would make the
  // offsets drift.
  const rowHeight = ROW_GAP + (isGrid ? documentTileHeight(widthItem) : DOCUMENT_ENTRY_HEIGHT);

  // In a grid, only the first placeholder of a row gets the left margin: with 3 columns, those at
  // index 0, 3 and 6. Each real item has its own boundary, so an error while rendering it doesn't
  // take down the whole list.
  const renderItem = useCallback(
    ({ item, index }: ListRenderItemInfo<DocumentData>) =>
      isRefreshing ? (
        <View style={isGrid ? index % numColumns === 0 && styles.firstTile : styles.placeholder}>
          <SkeletonDocItem index={index} docListType={docListType} widthItem={widthItem} />
        </View>
      ) : (
        <EntryBoundary>
          <DocumentItem
            data={item}
            index={index % numColumns}
            widthItem={widthItem}
            numColumns={numColumns}
            openMenu={openMenu}
          />
        </EntryBoundary>
      ),
    [isRefreshing, isGrid, docListType, widthItem, numColumns],
  );

  // Fixed heights, so that FlatList doesn't have to measure its rows.
  const getItemLayout = useCallback(
    (_: unknown, index: number) => ({ length: rowHeight, offset: top + rowHeight * index, index }),
    [rowHeight, top],
  );

  return {
    renderItem,
    getItemLayout,
    numColumns,
    keyExtractor: readId,
    showsVerticalScrollIndicator: false,
    scrollEventThrottle: 16,
    initialNumToRender: 10,
    maxToRenderPerBatch: 5,
    updateCellsBatchingPeriod: 100,
    windowSize: 7,
    removeClippedSubviews: true,
  };
}

/**
 * The bottom margin of a list placeholder supplies the `ROW_GAP` that the row height counts.
 */
const styles = StyleSheet.create({
  placeholder: { paddingHorizontal: 24, marginBottom: ROW_GAP },
  firstTile: { marginLeft: 24 },
});
