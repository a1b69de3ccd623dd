import GorhomSheet, {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  BottomSheetFlatList,
  type BottomSheetFlatListMethods,
} from '@gorhom/bottom-sheet';
import {
  type ComponentProps,
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { SheetPanel } from '@/ui/components/SheetPanel';
import { Colors } from '@/ui/theme/colors';
import { height } from '@/ui/theme/metrics';
import { Shadows } from '@/ui/theme/shadows';
import { HEIGHT_UPLOAD_HEADER, UploadingHeader } from './UploadingHeader';
import { UPLOAD_HEIGHT_ITEM, UploadingItem } from './UploadingItem';
import type { UploadEntry } from './uploadQueue';

const SEPARATOR = 16;
const SPACE_AROUND_LIST = 40;
const HIGHEST = height / 2;
/** The list follows the running upload in steps, so that it doesn't jump with every file. */
const FOLLOWED_STEP = 3;
const FOLLOW_DELAY = 500;

interface UploadingSheetProps {
  entries: readonly UploadEntry[];
  documentIndexUploading: number;
  removeFileFromStack: (id: string) => void;
  clearAllStack: () => void;
  isAllDone: boolean;
}

const Backdrop = (props: BottomSheetBackdropProps) => (
  <BottomSheetBackdrop
    {...props}
    appearsOnIndex={1}
    disappearsOnIndex={0}
    opacity={0.1}
    pressBehavior="collapse"
    accessibilityLabel="Collapse uploads"
    accessibilityHint=""
  />
);

/** The sheet draws its header by type: a component made anew with each progress report would drop the running tap. */
const HeaderContext = createContext<ComponentProps<typeof UploadingHeader> | null>(null);

function Header() {
  const header = useContext(HeaderContext);
  return header && <UploadingHeader {...header} />;
}

const Separator = () => <View style={styles.separator} />;

export function UploadingSheet({
  entries,
  documentIndexUploading,
  removeFileFromStack,
  clearAllStack,
  isAllDone,
}: UploadingSheetProps) {
  const sheet = useRef<GorhomSheet>(null);
  const list = useRef<BottomSheetFlatListMethods>(null);
  const [isExpanded, setIsExpanded] = useState(true);
  const count = entries.length;

  const snapPoints = useMemo(() => {
    const whole = HEIGHT_UPLOAD_HEADER + SPACE_AROUND_LIST + count * (UPLOAD_HEIGHT_ITEM + SEPARATOR) - 1;
    return [HEIGHT_UPLOAD_HEADER, Math.min(whole, HIGHEST)];
  }, [count]);

  useEffect(() => {
    if (isAllDone) sheet.current?.snapToIndex(0);
  }, [isAllDone]);

  const firstFailure = entries.findIndex(({ state }) => state === 'failed');
  const followed =
    documentIndexUploading < count ? documentIndexUploading - (documentIndexUploading % FOLLOWED_STEP) : firstFailure;
  useEffect(() => {
    // Not called off by the next step: small files are sent faster than the delay, and the list would never move.
    if (followed >= 0) setTimeout(() => list.current?.scrollToIndex({ index: followed, animated: true }), FOLLOW_DELAY);
  }, [followed]);

  const toggle = useCallback(() => sheet.current?.snapToIndex(isExpanded ? 0 : 1), [isExpanded]);
  const drawItem = useCallback(
    ({ item }: { item: UploadEntry }) => <UploadingItem entry={item} onRemove={removeFileFromStack} />,
    [removeFileFromStack],
  );

  const header = useMemo(
    () => ({ entries, handleClickHeader: toggle, onClose: clearAllStack }),
    [entries, toggle, clearAllStack],
  );

  return (
    <HeaderContext.Provider value={header}>
      <GorhomSheet
        ref={sheet}
        index={1}
        snapPoints={snapPoints}
        enableDynamicSizing={false}
        enableHandlePanningGesture={!isAllDone}
        onChange={(index) => setIsExpanded(index === 1)}
        handleComponent={Header}
        backdropComponent={Backdrop}
        backgroundComponent={SheetPanel}
        backgroundStyle={styles.panel}
        accessible={false}
        accessibilityRole="none"
      >
        <BottomSheetFlatList
          ref={list}
          data={entries}
          keyExtractor={({ file }: UploadEntry) => file.id}
          renderItem={drawItem}
          getItemLayout={(_: unknown, index: number) => ({
            length: UPLOAD_HEIGHT_ITEM,
            offset: index * (UPLOAD_HEIGHT_ITEM + SEPARATOR),
            index,
          })}
          ItemSeparatorComponent={Separator}
          contentContainerStyle={styles.list}
          showsVerticalScrollIndicator={false}
          bounces={false}
        />
      </GorhomSheet>
    </HeaderContext.Provider>
  );
}

const styles = StyleSheet.create({
  panel: {
    borderRadius: 0,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: Colors.WHITE,
    ...Shadows.darkShadow,
    // The shadow's own level would lift the panel above what stands on it.
    zIndex: 0,
  },
  separator: { height: SEPARATOR },
  list: { paddingTop: 16, paddingBottom: 24, paddingHorizontal: 24 },
});
