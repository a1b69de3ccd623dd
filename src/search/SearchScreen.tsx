/*
 * Combines the document and folder states of the store into one search screen. `useDocumentSearch`
 * holds the text and sends the requests, and its remaining flags and handlers go straight to
 * `ListResult`. Documents are passed down as props, but the folders are only counted here, because
 * `ListFolder` reads them from the store itself.
 */
import { StyleSheet, View } from 'react-native';
import { getCurrentOrgUser } from '@/state/authentication/authenticationSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { getDocumentState } from '@/state/document/documentSelectors';
import { getFolderState } from '@/state/folder/folderSelectors';
import { getTab } from '@/state/home/homeSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';
import { ListResult } from './ListResult';
import { SearchBox } from './SearchBox';
import { useDocumentSearch } from './useDocumentSearch';

/** Finds documents and folders of the tab that Home shows. */
export function Search() {
  const tab = useAppSelector(getTab);
  const { isPersonal } = useAppSelector(getCurrentOrgUser);
  const { searchDocs, ...state } = useAppSelector(getDocumentState);
  const { searchFolders, loadingRefreshFolder } = useAppSelector(getFolderState);
  const { text, isTyping, change, clear, ...search } = useDocumentSearch({ delay: 1000, results: searchDocs });

  // In the personal workspace, only My Documents has a folder search. On other tabs, the stored folders are outdated.
  const hasFolders = !isPersonal || tab === DocumentFilterTypes.MyDocument;
  // Folders count towards the total only where they are shown: 4 documents and 3 stored folders
  // give 7 with `hasFolders` and 4 without. A refresh of either documents or folders sets
  // `loadingRefresh`, so document rows also turn into skeletons while just the folders reload.
  return (
    <View style={styles.page}>
      <SearchBox value={text} onChange={change} onClear={clear} />
      <ListResult
        {...search}
        documents={searchDocs.documents}
        searchKey={searchDocs.searchKey ?? ''}
        loading={isTyping || state.loadingSearch}
        loadingRefresh={state.loadingRefreshSearch || loadingRefreshFolder}
        loadingFetchMore={state.loadingSearchFetchMore}
        totalResult={searchDocs.documents.length + (hasFolders ? searchFolders.folders.length : 0)}
        hasFolders={hasFolders}
        searchInFolder={false}
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
