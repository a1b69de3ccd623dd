/*
 * Draws placeholder shapes in the layout of the document list, so that the content moves little
 * when it replaces them. The flags passed in decide whether teams and folders are included, and
 * the sections follow the order of the real list's head: teams, folders, title, documents.
 */
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { FOLDER_TILE, SkeletonFolderItem } from '@/documents/FolderTile';
import { SkeletonDocuments } from '@/documents/SkeletonDocuments';
import { isTablet } from '@/platform/platformInfo';
import { fakeListDataSkeleton } from '@/ui/components/fakeListDataSkeleton';
import { Skeleton } from '@/ui/components/Skeleton';
import { Colors } from '@/ui/theme/colors';

/**
 * Read once when the module loads, so the size doesn't follow later changes of the window.
 */
const titleShape = isTablet() ? { width: 170, height: 32 } : { width: 133, height: 28 };

/** Placeholder for the "Documents" title. */
function SkeletonLoadingFilterTypes() {
  const { width } = useWindowDimensions();
  const side = titleShape.height;
  // The second shape is a square as high as the title. On a phone 400 wide it runs from 348 to
  // 376, which leaves the usual margin of 24.
  const shapes = [
    { x: 24, y: 6, ...titleShape },
    { x: width - 52, y: 6, width: side, height: side },
  ];
  return <Skeleton width={width} height={40} shapes={shapes} style={styles.title} />;
}

const SkeletonTeamItem = () => <Skeleton width={64} height={36} shapes={[{ x: 0, y: 0, width: 64, height: 36 }]} />;

const headerLine = isTablet() ? { width: 168, height: 28 } : { width: 102, height: 24 };

/** Placeholder for the "Folders" header. */
function SkeletonFolderFilterTypes() {
  const { width } = useWindowDimensions();
  const side = headerLine.height;
  // Title, sort button, chevron and "View all". On a phone 400 wide, the last three cover 257 to
  // 281, 293 to 317 and 329 to 376, which gives the gaps of 12 and the margin of 24 of the real
  // header.
  const shapes = [
    { x: 24, y: 0, ...headerLine },
    { x: width - 143, y: 0, width: side, height: side },
    { x: width - 107, y: 0, width: side, height: side },
    { x: width - 71, y: 0, width: 47, height: side },
  ];
  return <Skeleton width={width} height={side} shapes={shapes} style={styles.folderHeader} />;
}

/**
 * The square of 32 is centred across the width of 64: (64 - 32) / 2 = 16.
 */
const SkeletonBtnAddFolder = () => (
  <Skeleton width={64} height={FOLDER_TILE} shapes={[{ x: 16, y: 24, width: 32, height: 32 }]} />
);

/**
 * The row holds a fixed number of tiles, whatever the screen width; its style cuts off those that
 * don't fit.
 */
const SkeletonFolders = () => (
  <>
    <SkeletonFolderFilterTypes />
    <View style={styles.folders}>
      <SkeletonBtnAddFolder />
      {fakeListDataSkeleton.map((id) => (
        <SkeletonFolderItem key={id} />
      ))}
    </View>
    <View style={styles.divider} />
  </>
);

interface DocumentListSkeletonProps {
  /** Height of the header, which overlaps the list. */
  top: number;
  hasTeams: boolean;
  hasFolders: boolean;
}

/** Shown until the first page has loaded. */
export function DocumentListSkeleton({ top, hasTeams, hasFolders }: DocumentListSkeletonProps) {
  // The margin moves the whole scroll view below the header, whereas the real list starts under it
  // and uses padding.
  return (
    <ScrollView accessibilityLabel="Loading documents" showsVerticalScrollIndicator={false} style={{ marginTop: top }}>
      {hasTeams && (
        <View style={styles.teams}>
          {fakeListDataSkeleton.map((id) => (
            <SkeletonTeamItem key={id} />
          ))}
        </View>
      )}
      {hasFolders && <SkeletonFolders />}
      <SkeletonLoadingFilterTypes />
      <SkeletonDocuments />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  teams: { flexDirection: 'row', gap: 12, marginTop: 16, marginLeft: 24, overflow: 'hidden' },
  folderHeader: { marginVertical: 16 },
  folders: { flexDirection: 'row', gap: 12, marginLeft: 24, overflow: 'hidden' },
  divider: { height: 1, marginTop: 16, marginHorizontal: 24, backgroundColor: Colors.NEUTRAL_20 },
  title: { marginTop: 16, marginBottom: 8 },
});
