/*
 * Renders the content of a notice about a document that can't be reached in its cloud drive. The
 * service key picks the drive's display name from cloudTexts, and this name fills both places in
 * the message. The component keeps no state, and its one action opens the support page.
 */
import { Image, StyleSheet, View } from 'react-native';
import { openExternalLink } from '@/platform/externalLinks';
import { CONTACT_SUPPORT } from '@/platform/settings/externalPages';
import type { CloudProvider } from '@/services/rest/cloudTokens';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { cloudTexts, NOT_FOUND } from './cloudTexts';

/** Shown if a document's file is no longer in its cloud drive. */
export function AlertModalSyncFail({ service, name }: { service: CloudProvider; name?: string }) {
  const drive = cloudTexts[service].name;
  // The line break sits in a string expression, because JSX would fold a line break in plain text.
  // The link is nested in the paragraph's Text, so that it flows with the sentence.
  return (
    <View style={styles.content}>
      <Image source={ImageAssets.NOT_FOUND_ERROR} resizeMode="contain" style={styles.picture} />
      <Text type="body1" center accessibilityRole="header">
        {NOT_FOUND}
      </Text>
      <Text bold center>
        {name}
      </Text>
      <Text center>
        {`We encountered a problem when connecting to ${drive}. Either your document has been deleted from ${drive}, or our access permissions have changed. Please upload your document again.`}
      </Text>
      <Text center>
        {'If you’re still having problems, please\n'}
        <Text underline onPress={() => openExternalLink(CONTACT_SUPPORT)}>
          contact our support team.
        </Text>
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', gap: 12 },
  picture: { width: 160, height: 120 },
});
