/*
 * Draws the picker sheet and passes the user's actions to a CloudPicker, which holds the state.
 * Callers open the sheet through ModalPickerRef; the picker then loads the first tab, and changes
 * of its view render the sheet again. Select ends in one of two ways: a callBack from the options
 * gets the open folder, or the chosen entries go to importCloudFiles. The sheet's onClosed resets
 * the picker.
 */
import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useObservable } from '@/platform/basics/observableValue';
import { BottomSheet, type BottomSheetHandle } from '@/ui/components/BottomSheet';
import { Button } from '@/ui/components/Button';
import { FailedList } from '@/ui/components/FailedList';
import { ListNotice } from '@/ui/components/ListNotice';
import { TavixLoadingIcon } from '@/ui/components/Loading';
import { PagedList } from '@/ui/components/PagedList';
import { TabBar } from '@/ui/components/TabBar';
import { ImageAssets } from '@/ui/images/imageAssets';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { dropboxSource, googleSource, importCloudFiles } from './cloudImport';
import type { PickerEntry } from './cloudListing';
import { CloudPicker, firstTab, type PickerLevel } from './cloudPicker';
import { HeaderPicker } from './HeaderPicker';
import { ItemPicker } from './ItemPicker';
import { ModalPickerRef, TabModalPickerType } from './modalPickerService';

const SHARE_OF_WINDOW = 0.85;
const MIN_COLUMNS = 3;
const COLUMN_WIDTH = 130;
/** The rest is the space between the tiles. */
const TILE_SHARE = 0.75;

/**
 * The union PickerEntry ties drive to the type of file, so the check of drive also narrows file
 * for the right converter.
 */
const toSource = ({ drive, file }: PickerEntry) => (drive === 'google' ? googleSource(file) : dropboxSource(file));

/**
 * Stands in for an empty list. The order matters: a loading or failed level has no entries either,
 * so it must be ruled out before the folder is called empty.
 */
function NoItems({ state, retry }: PickerLevel) {
  if (state === 'loading') return <TavixLoadingIcon style={styles.loading} />;
  if (retry) return <FailedList onRetry={retry} />;
  return <ListNotice image={ImageAssets.EMPTY_BOX} text="This folder is empty" />;
}

/** Shows a cloud drive: to import files from it, or to choose a folder for a copy. */
export function ModalPickerFiles() {
  // The initializer function creates one picker for the life of the component, instead of one in
  // each render.
  const [picker] = useState(() => new CloudPicker());
  const sheet = useRef<BottomSheetHandle>(null);
  const { mode, tab, levels, chosen, option } = useObservable(picker.view);
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  const appState = useAppStateChange();

  useImperativeHandle(
    ModalPickerRef,
    () => ({
      open(newMode, newOption) {
        // Goes first, so that the sheet already shows the title and loading state of the new drive
        // when it appears.
        picker.open(newMode, newOption);
        sheet.current?.open();
      },
      close: () => sheet.current?.close(),
    }),
    [picker],
  );
  useEffect(() => {
    if (appState !== AppStateStatus.active) sheet.current?.close();
  }, [appState]);

  const select = () => {
    // The location is read from the live view, so this must come before the sheet closes and
    // onClosed resets that view. The import isn't awaited, so the sheet doesn't stay open for it.
    if (option.callBack) option.callBack(picker.location);
    else void importCloudFiles(chosen.map(toSource));
    sheet.current?.close();
  };

  const level = levels.at(-1);
  const isInFolder = levels.length > 1;
  // In folder mode, an open folder is enough to select. The top level of a tab isn't, because it
  // has no folder id.
  const canSelect = chosen.length > 0 || (option.onlyFolder && isInFolder);
  // A width of 1024 gives round(7.88) = 8 columns of 128, with tiles of 96. A width of 320 would
  // give 2, so the minimum makes it 3.
  const columns = Math.max(MIN_COLUMNS, Math.round(window.width / COLUMN_WIDTH));
  const columnWidth = window.width / columns;
  // The list's key contains the column count, because a FlatList can't change numColumns while
  // mounted. With the tab and depth in it too, each folder starts with a new list at the top.
  // Passing chosen as extraData makes the list draw its rows again when only the selection
  // changes.
  return (
    <BottomSheet
      ref={sheet}
      modalHeight={window.height * SHARE_OF_WINDOW}
      scrolls={false}
      onClosed={picker.close}
      accessibilityLabel={level?.title}
    >
      <HeaderPicker title={level?.title ?? ''} onBack={isInFolder ? picker.back : undefined} />
      {!isInFolder && (
        <TabBar
          center
          data={[firstTab(mode), TabModalPickerType.SHARED_TAB].map((value) => ({ label: value, value }))}
          selectedValue={tab}
          onChange={picker.chooseTab}
          containerStyle={styles.tabs}
        />
      )}
      <PagedList
        List={BottomSheetFlatList}
        key={`${tab} ${levels.length} ${columns}`}
        data={level?.entries}
        extraData={chosen}
        numColumns={columns}
        keyExtractor={({ idItem }) => idItem}
        renderItem={({ item }) => (
          <View style={[styles.column, { width: columnWidth }]}>
            <ItemPicker
              entry={item}
              width={columnWidth * TILE_SHARE}
              isChosen={chosen.includes(item)}
              onPress={picker.press}
            />
          </View>
        )}
        ListEmptyComponent={level && <NoItems {...level} />}
        onEndReached={picker.loadMore}
        hasNextPage={!!level?.more}
        contentContainerStyle={styles.list}
        style={styles.fill}
      />
      <Button
        label="Select"
        onPress={select}
        disabled={!canSelect}
        style={[styles.select, { marginBottom: insets.bottom + 16 }]}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  tabs: { marginTop: 16, marginHorizontal: 24 },
  fill: { flex: 1 },
  column: { alignItems: 'center' },
  list: { paddingVertical: 24, rowGap: 24 },
  loading: { width: 48, height: 48, marginTop: 80, alignSelf: 'center' },
  select: { marginTop: 16, marginHorizontal: 24 },
});
