/*
 * Explains why a file can't be opened and offers one button that goes back. The reason arrives as
 * two optional flags in the route params, and `describeUnopenedFile` turns them into a title and a
 * text. `DocumentOpening` uses the same function for its alert, so guests and signed-in users read
 * the same words.
 */
import type { RouteProp } from '@react-navigation/native';
import { Image, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { Button } from '@/ui/components/Button';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { MAXIMUM_FILE_SIZE } from '@/xfdf/sizeLimit';

const fileExceededTexts = {
  title: 'File size exceeded',
  content: `Only files under ${MAXIMUM_FILE_SIZE} MB can be opened in Tavix app. Please select a smaller file to open.`,
};

const invalidFormatTexts = {
  title: 'Cannot open file due to file format',
  content: 'The format of this password-protected file is not supported. Please open another file that is .pdf.',
};

const damagedFileTexts = {
  title: 'Cannot open file',
  content: 'This file is damaged. Please open another one.',
};

/** Why a file from another app can't be opened. If empty, the file is too large. */
export interface FileExceededParams {
  /**
   * Set when the file stays locked after the password check and is not a PDF.
   */
  invalidFormat?: boolean;
  isDamaged?: boolean;
}

/**
 * Damage wins over a wrong format: `{ invalidFormat: true, isDamaged: true }` gives the text for
 * damaged files. The default argument matters because a file that is too large is rejected without
 * a reason, so both callers may pass undefined.
 */
export function describeUnopenedFile({ invalidFormat, isDamaged }: FileExceededParams = {}) {
  if (isDamaged) return damagedFileTexts;
  return invalidFormat ? invalidFormatTexts : fileExceededTexts;
}

/**
 * Undefined is a normal value here and leads to the text about the file size.
 */
type Params = { file_exceeded: FileExceededParams | undefined };

/** Error screen for users without an account. Signed-in users get an alert. */
export function FileExceeded({ route }: { route: RouteProp<Params> }) {
  // Added to the page's own padding of 24, so that the content stays clear of notches and system
  // bars.
  const insets = useSafeAreaInsets();
  const goBack = useGoBack();
  const { title, content } = describeUnopenedFile(route.params);
  return (
    <ScrollPage style={[styles.page, { paddingTop: insets.top + 24, paddingBottom: insets.bottom + 24 }]}>
      <View style={styles.notice}>
        <Image source={ImageAssets.TOAST_ERROR} style={styles.picture} />
        <Text type="h4" center accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text center gray>
          {content}
        </Text>
      </View>
      <Button label="Ok" onPress={goBack} />
    </ScrollPage>
  );
}

const styles = StyleSheet.create({
  page: { justifyContent: 'space-between', gap: 24, paddingHorizontal: 24 },
  notice: { alignItems: 'center' },
  picture: { width: 80, height: 80 },
  title: { marginVertical: 16 },
});
