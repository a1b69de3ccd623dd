/*
 * Shows a picture, an optional title and a hint when a document tab has nothing to list. The tab
 * selects the content from a table, with one exception for starred files and a general fallback
 * for other tabs.
 */
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';

interface EmptyState {
  image: ImageSourcePropType;
  title?: string;
  text: string;
}

const noFiles = { image: ImageAssets.EMPTY_DATA, title: 'No files here!', text: 'Upload files to get started.' };

/**
 * Partial, because tabs without an entry fall back to noFiles. The Shared entry has no title, so
 * only its text is shown.
 */
const emptyStates: Partial<Record<DocumentFilterTypes, EmptyState>> = {
  [DocumentFilterTypes.MyDocument]: { ...noFiles, image: ImageAssets.EMPTY_DOCS },
  [DocumentFilterTypes.Shared]: { image: ImageAssets.EMPTY_DATA, text: 'Files shared with you will appear here.' },
  [DocumentFilterTypes.Starred]: {
    image: ImageAssets.EMPTY_DATA,
    title: 'No starred files or folders.',
    text: 'Tap the star icon in the details panel of a file or folder\nto add it to this list.',
  },
};

const noStarredFiles: EmptyState = {
  image: ImageAssets.EMPTY_DATA,
  title: 'No starred files.',
  text: 'Tap the star icon in the details panel of a file to add it\nto this list.',
};

interface EmptyDocumentListProps {
  tab: DocumentFilterTypes;
  hasFolders: boolean;
}

export function EmptyDocumentList({ tab, hasFolders }: EmptyDocumentListProps) {
  // With folders present, "No starred files or folders." would be wrong, so the Starred tab
  // switches to the wording about files alone. On other tabs hasFolders has no effect.
  const areFoldersStarred = tab === DocumentFilterTypes.Starred && hasFolders;
  const { image, title, text } = areFoldersStarred ? noStarredFiles : (emptyStates[tab] ?? noFiles);
  return (
    <View style={styles.block}>
      <Image source={image} resizeMode="contain" style={styles.picture} />
      {title && (
        <Text type="body2_medium" center>
          {title}
        </Text>
      )}
      <Text type="caption" gray center style={styles.text}>
        {text}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 48 },
  picture: { width: 180, height: 165, marginBottom: 16 },
  text: { marginTop: 6 },
});
