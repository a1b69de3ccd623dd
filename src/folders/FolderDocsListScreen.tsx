/*
 * Shows the documents of one folder as a paged list under a header with the folder's name. The
 * route supplies the id and the name; a hook turns the id into documents, paging state and
 * handlers, and a second hook supplies the list's row props. A skeleton stands in during loading,
 * and an empty result shows either a retry or a hint about uploading, depending on whether loading
 * failed.
 */
import { Image, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { DocumentsTitle } from '@/documents/DocumentListHeader';
import { SkeletonDocuments } from '@/documents/SkeletonDocuments';
import { useDocumentRows } from '@/documents/useDocumentRows';
import { RefreshControl } from '@/platform/screen/RefreshControl';
import { getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { getLayout, getTab } from '@/state/home/homeSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { FailedList } from '@/ui/components/FailedList';
import { PagedList } from '@/ui/components/PagedList';
import { Skeleton } from '@/ui/components/Skeleton';
import { Text } from '@/ui/components/Text';
import { TAB_BAR_HEIGHT } from '@/ui/components/tabBarHeight';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { FolderHeader } from './FolderHeader';
import { useFolderDocuments } from './useFolderDocuments';

/**
 * Used twice, for the title's style and as the space that useDocumentRows is told lies above the
 * rows. Both have to agree, so change the height here and not in the style.
 */
const TITLE_HEIGHT = 56;

const Title = () => (
  <View style={styles.title}>
    <DocumentsTitle hasSwitch />
  </View>
);

/**
 * Starts at 24, like the real title's padding, and ends at 24 + 90 = 114, the exact width of the
 * skeleton around it.
 */
const titleShape = { x: 24, y: 8, width: 90, height: 32 };

const SkeletonFolderDocsList = () => (
  <ScrollView accessibilityLabel="Loading documents" showsVerticalScrollIndicator={false}>
    <Skeleton width={114} height={52} shapes={[titleShape]} />
    <SkeletonDocuments />
  </ScrollView>
);

const EmptyFolder = () => (
  <View style={styles.empty}>
    <Image source={ImageAssets.EMPTY_DOCS} resizeMode="contain" style={styles.picture} />
    <Text type="body2_medium" center>
      No files in this folder.
    </Text>
    <View style={styles.hint}>
      <Text type="caption" gray>
        Tap the
      </Text>
      <Image source={ImageAssets.UPLOAD_BUTTON} style={styles.upload} />
      <Text type="caption" gray>
        button to upload files here.
      </Text>
    </View>
  </View>
);

/** The list is recreated, and scrolled to its top, whenever this key changes. */
function useListKey() {
  const tab = useAppSelector(getTab);
  const layout = useAppSelector(getLayout);
  const organizationId = useAppSelector(getOrgSelect)?.organization?._id;
  const { width, height } = useWindowDimensions();
  // join turns a missing organization into an empty string, as in "tab,,layout,390,844", so the
  // key stays stable until one arrives. Rotation swaps width and height and so gives a new key as
  // well.
  return [tab, organizationId, layout, width, height].join();
}

function FolderDocuments({ folderId }: { folderId: string }) {
  const folder = useFolderDocuments(folderId);
  const { documents, isRefreshing } = folder;
  // Spread into the list before the explicit props, so a prop written out below wins over one of
  // the same name from here.
  const rows = useDocumentRows({ top: TITLE_HEIGHT, isRefreshing });
  const listKey = useListKey();
  // Has to stay below the hooks: React needs them to run in the same order on every render,
  // whether loading or not.
  if (folder.isLoading) return <SkeletonFolderDocsList />;
  // The title goes away with the last document, leaving the empty component alone on the page.
  const hasDocuments = documents.length > 0;
  return (
    <PagedList
      {...rows}
      key={listKey}
      data={documents}
      ListHeaderComponent={hasDocuments ? Title : null}
      ListEmptyComponent={folder.hasFailed ? <FailedList onRetry={folder.loadAgain} /> : EmptyFolder}
      hasNextPage={folder.hasNextPage}
      isLoadingMore={folder.isLoadingMore}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={folder.refresh} color={Colors.PRIMARY} />}
      onEndReached={folder.loadMore}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

interface FolderDocsListProps {
  route: { params: { folderId: string; folderName: string } };
}

export const FolderDocsList = ({ route: { params } }: FolderDocsListProps) => (
  <View style={styles.page}>
    <FolderHeader name={params.folderName} />
    <FolderDocuments folderId={params.folderId} />
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  list: { flex: 1 },
  content: { paddingBottom: 110 + TAB_BAR_HEIGHT },
  title: { height: TITLE_HEIGHT, justifyContent: 'center', paddingHorizontal: 24 },
  empty: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 48 },
  picture: { width: 180, height: 165, marginBottom: 16 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 6 },
  upload: { width: 40, height: 40 },
});
