/*
 * Shows an explanation of account deletion, with a link to an external page, above a button that
 * starts the process. The component keeps no state and deletes nothing itself: the button hands
 * over to `handlePressDelete`.
 */
import { Trans, useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { DELETE_ACCOUNT } from '@/platform/settings/externalPages';
import { Button } from '@/ui/components/Button';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Text } from '@/ui/components/Text';
import { Colors } from '@/ui/theme/colors';
import { handlePressDelete } from './openProfilePage';

export function DeleteAccount() {
  const { t } = useTranslation();
  // `Trans` puts this element where the translation has its `textInfo` tag and fills it with the
  // tagged words, which is why it has no children here. The key in `components` must match the tag
  // in every language.
  const info = <Text color={Colors.INFORMATION} underline onPress={() => void openExternalLink(DELETE_ACCOUNT)} />;
  return (
    <View style={styles.page}>
      <TavixHeader title={t('deleteAccountScreen.header')} />
      <View style={styles.body}>
        <Text>
          <Trans t={t} i18nKey="deleteAccountScreen.descriptionDeleteAccount" components={{ textInfo: info }} />
        </Text>
        <Button
          type="secondary"
          label={t('deleteAccountScreen.btnDeleteAccount')}
          onPress={handlePressDelete}
          style={styles.button}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  body: { paddingHorizontal: 24, paddingTop: 8 },
  button: { marginTop: 24 },
});
