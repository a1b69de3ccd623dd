/*
 * Turns the state of a search into one of four views: a skeleton, a hint to type something, a
 * failure notice with a retry, or the paged list. Both search screens pass in the stored results
 * together with what `useDocumentSearch` returns. `ListResult` holds no state and hands the same
 * props to `describeOutcome` for the spoken text and to `Results` for the visible part. Both of
 * these check the same three flags, so a new state has to be handled in both.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { SkeletonDocItem } from '@/documents/SkeletonDocItem';
import { useDocumentColumns } from '@/documents/useDocumentColumns';
import { RefreshControl } from '@/platform/screen/RefreshControl';
import { DocListType } from '@/state/document/documentEnums';
import type { DocumentData } from '@/state/records';
import { FailedList } from '@/ui/components/FailedList';
import { ListNotice } from '@/ui/components/ListNotice';
import { PagedList } from '@/ui/components/PagedList';
import { SpokenText } from '@/ui/components/SpokenText';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { ListFolder } from './ListFolder';
import { SearchDocumentItem } from './SearchDocumentItem';
import { SkeletonSearch } from './SkeletonSearch';

interface ListResultProps {
  documents: DocumentData[];
  /** The search text that returned these documents. */
  searchKey: string;
  isEmptyValueSearch: boolean;
  loading: boolean;
  loadingRefresh: boolean;
  loadingFetchMore: boolean;
  /**
   * The search screens count the items in the store for this, with folders included only where
   * they are shown. It is not a total reported by the server.
   */
  totalResult: number;
  hasFolders: boolean;
  searchInFolder: boolean;
  /** True if the results are from an earlier search. If nothing is loading, the current one has failed. */
  isOutdated: boolean;
  hasNextPage: boolean;
  searchAgain: () => void;
  onRefresh: () => void;
  handleFetchMore: () => void;
}

/** Describes the result for screen readers. */
function describeOutcome({ loading, isEmptyValueSearch, isOutdated, totalResult }: ListResultProps) {
  // Says nothing until there is an outcome for the current text. Otherwise the count of an earlier
  // search would be announced as the answer to the new one.
  if (loading || isEmptyValueSearch || isOutdated) return undefined;
  return totalResult > 0 ? `${totalResult} found` : 'Nothing found';
}

/** Shows the search results, or a hint if there is no search text. */
export const ListResult = (props: ListResultProps) => (
  <>
    <SpokenText>{describeOutcome(props)}</SpokenText>
    <Results {...props} />
  </>
);

function Results(props: ListResultProps) {
  const { documents, searchKey, loading, loadingRefresh, totalResult, hasFolders, searchInFolder } = props;
  const { widthItem } = useDocumentColumns(false);

  // Stays above the early returns, because React needs the same hooks in the same order on every
  // render. With 5 documents and 2 folders it reads "7 Result(s)"; with a total of 0 there is no
  // header, and the empty notice stands alone.
  const head = useMemo(
    () =>
      totalResult > 0 ? (
        <View>
          <Text gray style={styles.line}>
            {`${totalResult} Result(s)`}
          </Text>
          {hasFolders && <ListFolder />}
          <Text type="body1_semiBold" accessibilityRole="header" style={styles.line}>
            Documents
          </Text>
        </View>
      ) : null,
    [totalResult, hasFolders],
  );

  // Must be checked before `isOutdated`, which is also true while a new search is under way. In
  // the other order, the failure notice would flash up during normal typing.
  if (loading) return <SkeletonSearch searchInFolder={searchInFolder} />;
  // Also has to precede `isOutdated`: an empty text need not equal the stored search key, and a
  // retry would then be offered with nothing to search for.
  if (props.isEmptyValueSearch) {
    const text = searchInFolder ? 'Search by document name' : 'Search for folders or documents';
    return <ListNotice image={ImageAssets.SEARCH_DOCUMENT} text={text} />;
  }
  if (props.isOutdated) return <FailedList onRetry={props.searchAgain} />;
  return (
    <PagedList
      data={documents}
      keyExtractor={({ _id }) => _id}
      renderItem={({ item, index }) =>
        loadingRefresh ? (
          <View style={styles.placeholder}>
            <SkeletonDocItem index={index} docListType={DocListType.List} widthItem={widthItem} />
          </View>
        ) : (
          <SearchDocumentItem data={item} searchKey={searchKey} />
        )
      }
      ListHeaderComponent={head}
      ListEmptyComponent={
        <ListNotice
          image={ImageAssets.SEARCH_NO_RESULT}
          title="No results found"
          text="Please try again or use another keyword"
        />
      }
      hasNextPage={props.hasNextPage}
      isLoadingMore={props.loadingFetchMore}
      refreshControl={<RefreshControl refreshing={loadingRefresh} onRefresh={props.onRefresh} color={Colors.PRIMARY} />}
      onEndReached={props.handleFetchMore}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="never"
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 24 },
  line: { paddingHorizontal: 24, paddingVertical: 8 },
  placeholder: { paddingHorizontal: 24 },
});
