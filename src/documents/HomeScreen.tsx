/*
 * Lists the names of the documents held in `myDocs` under a heading. It reads everything from the
 * store and starts no loading itself, so the list follows whatever other code puts there.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { getCurrentUser, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { getDocumentState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';

export function Home() {
  const user = useAppSelector(getCurrentUser);
  // May be undefined when no organization is selected; the heading then shows the user's name. An
  // organization with an empty name would still win, as `??` replaces just null and undefined.
  const organization = useAppSelector(getOrgSelect)?.organization;
  const { documents } = useAppSelector(getDocumentState).myDocs;
  return (
    <View style={styles.page}>
      <Text type="h5" style={styles.line}>
        {organization?.name ?? user.name}
      </Text>
      <FlatList
        data={documents}
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => <Text style={styles.line}>{item.name}</Text>}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  line: { paddingHorizontal: 24, paddingVertical: 12 },
});
