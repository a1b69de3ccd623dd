/*
 * Shows one attachment of the feedback form with its thumbnail, name and any error. While the file
 * uploads, the row is faded and has a loading icon; once it is uploaded, a remove button takes
 * that place. The thumbnail is found asynchronously, with a placeholder until then.
 */
import { useEffect, useState } from 'react';
import { Image, type ImageProps, StyleSheet, View } from 'react-native';
import { fileStore } from '@/platform/files/fileStore';
import { createVideoThumbnail } from '@/platform/files/videoThumbnail';
import type { FeedbackAttachment } from '@/state/profile/feedbackTriggers';
import { LoadingIcon } from '@/ui/components/Loading';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { isImage, isVideo } from './feedbackRules';

/**
 * Either the check from the rules or the reported type is enough: a file of type `video/mp4` gets
 * a video thumbnail even if `isVideo` doesn't recognise it. Videos are tested first. Files of
 * other kinds have no thumbnail.
 */
async function findThumbnail(attachment: FeedbackAttachment) {
  const { path, type } = attachment;
  if (isVideo(attachment) || type.includes('video/')) return createVideoThumbnail(path);
  if (isImage(attachment) || type.includes('image/')) return fileStore.imageUri(path);
  return undefined;
}

/**
 * Returns props to spread on an `Image`. An undefined `uri` stands for the placeholder, whether
 * the thumbnail is pending, doesn't exist, couldn't be created or failed to display.
 */
function useThumbnail(attachment: FeedbackAttachment): Pick<ImageProps, 'source' | 'onError'> {
  const [uri, setUri] = useState<string>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the file at a path never changes
  useEffect(() => {
    // The second handler catches a failed lookup, which would otherwise be an unhandled rejection.
    findThumbnail(attachment).then(setUri, () => setUri(undefined));
  }, [attachment.path]);
  // Some devices can't show every image format.
  return { source: uri ? { uri } : ImageAssets.IMAGE_THUMBNAIL, onError: () => setUri(undefined) };
}

interface Props {
  /**
   * `uploaded` alone decides between the remove button and the loading icon. `error` only adds the
   * message and the red border, so an entry with an error can be removed only if it is also marked
   * as uploaded.
   */
  item: FeedbackAttachment;
  onRemove: () => void;
}

export function ListImageItem({ item, onRemove }: Props) {
  const thumbnail = useThumbnail(item);
  return (
    <View style={[styles.entry, !item.uploaded && styles.uploading, !!item.error && styles.faulty]}>
      <Image {...thumbnail} style={styles.thumbnail} />
      <View style={styles.texts}>
        <Text numberOfLines={1}>{item.name}</Text>
        {!!item.error && (
          <Text type="caption" color={Colors.ERROR} accessibilityRole="alert">
            {item.error}
          </Text>
        )}
      </View>
      {item.uploaded ? (
        <ScaleTouchable onPress={onRemove} accessibilityLabel={`Remove ${item.name}`}>
          <Icon name="basic-trash" />
        </ScaleTouchable>
      ) : (
        <LoadingIcon style={styles.loading} />
      )}
    </View>
  );
}

/**
 * The texts take the remaining width, so a long name is cut off rather than pushing the button
 * out.
 */
const styles = StyleSheet.create({
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 8,
    padding: 12,
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_20,
    borderRadius: 8,
  },
  uploading: { opacity: 0.7 },
  faulty: { borderColor: Colors.ERROR },
  thumbnail: { width: 24, height: 24, borderRadius: 4 },
  texts: { flex: 1, marginHorizontal: 12 },
  loading: { width: 24, height: 24 },
});
