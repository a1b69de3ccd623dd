import { StyleSheet, View } from 'react-native';
import { getFolderState } from '@/state/folder/folderSelectors';
import { setLoadingDocsFolder } from '@/state/folder/folderSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';
import { ListResult } from './ListResult';
import { SearchBox } from './SearchBox';
import { useDocumentSearch } from './useDocumentSearch';

/** Finds documents inside the open folder. */
export function SearchDocumentFolder() {
  const dispatch = useAppDispatch();
  const { folderSelected, folderSearchDocs, ...state } = useAppSelector(getFolderState);
  const { text, change, clear, ...search } = useDocumentSearch({
    delay: 500,
    setLoading: (isLoading) => dispatch(setLoadingDocsFolder(isLoading)),
    results: folderSearchDocs,
  });
  return (
    <View style={styles.page}>
      <SearchBox value={text} onChange={change} onClear={clear} folderName={folderSelected.name ?? ''} />
      <ListResult
        {...search}
        documents={folderSearchDocs.documents}
        searchKey={folderSearchDocs.searchKey}
        loading={!!state.loadingDocsFolder}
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
