/*
 * Connects the folder state in the store to the search box and the result list.
 * `useDocumentSearch` owns the text and starts the requests; the results come back through
 * `folderSearchDocs`, which is both passed to the hook and shown in the list.
 */
import { StyleSheet, View } from 'react-native';
import { getFolderState } from '@/state/folder/folderSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';
import { ListResult } from './ListResult';
import { SearchBox } from './SearchBox';
import { useDocumentSearch } from './useDocumentSearch';

/** Finds documents inside the open folder. */
export function SearchDocumentFolder() {
  const { folderSelected, folderSearchDocs, ...state } = useAppSelector(getFolderState);
  // What is left in `search` are the flags and handlers that `ListResult` takes under the same
  // names. The explicit props add the loading flags, where `isTyping` covers the 500 ms before a
  // request starts.
  const { text, isTyping, change, clear, ...search } = useDocumentSearch({ delay: 500, results: folderSearchDocs });
  return (
    <View style={styles.page}>
      <SearchBox value={text} onChange={change} onClear={clear} folderName={folderSelected.name ?? ''} />
      <ListResult
        {...search}
        documents={folderSearchDocs.documents}
        searchKey={folderSearchDocs.searchKey}
        loading={isTyping || !!state.loadingDocsFolder}
        loadingRefresh={state.loadingRefreshDocsFolder}
        loadingFetchMore={state.loadingDocsFolderFetchMore}
        totalResult={folderSearchDocs.documents.length}
        hasFolders={false}
        searchInFolder
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
