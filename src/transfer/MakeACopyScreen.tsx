/*
 * Screen for copying a document to a destination chosen from the list. The hook useMakeACopy holds
 * the name, the selection and the progress, and this component only arranges them on the shared
 * destination page. The name field stays above the list at every level, so the name can be edited
 * before or after choosing a place.
 */
import { StyleSheet, View } from 'react-native';
import type { DocumentData } from '@/state/records';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { Text } from '@/ui/components/Text';
import { TextInput } from '@/ui/components/TextInput';
import { Colors } from '@/ui/theme/colors';
import { CopyInfo } from './CopyInfo';
import { DestinationPage } from './DestinationPage';
import { useMakeACopy } from './useMakeACopy';

export function MakeACopy({ route }: { route: { params: { document: DocumentData } } }) {
  // The two messages are separate: fault appears under the name field, errorMessage in a banner
  // above it. Either of them disables the Copy button, as does a missing selection.
  const { control, documentName, setDocumentName, fault, loading, isFetching, errorMessage, copy } = useMakeACopy(
    route.params.document,
  );
  // The info icon is limited to the first level, the one without a record. At deeper levels the
  // expression is false, which React renders as nothing.
  return (
    <DestinationPage
      control={control}
      isMove={false}
      title="Make a copy"
      personalTitle="Personal Documents"
      headerRight={!control.level.record && <CopyInfo />}
      form={
        <View style={styles.form}>
          {!!errorMessage && (
            <View style={styles.banner} accessibilityLiveRegion="polite">
              <Text color={Colors.PRIMARY}>{errorMessage}</Text>
            </View>
          )}
          <TextInput
            placeholder="Name"
            value={documentName}
            onChangeText={setDocumentName}
            errorText={fault}
            clearIcon
          />
        </View>
      }
      heading={<Text gray>Copy Document to:</Text>}
      button={<Button label="Copy" disabled={!control.itemSelected || !!fault || !!errorMessage} onPress={copy} />}
    >
      {loading && <Loading useModalWrapper />}
      {isFetching && <Loading useModalWrapper message="Google/Dropbox files need more time to copy..." />}
    </DestinationPage>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, paddingHorizontal: 24, paddingTop: 12 },
  banner: { padding: 12, borderRadius: 8, backgroundColor: Colors.PRIMARY_10 },
});
