/*
 * Draws one row of the upload list: picture, name, status and a sign or button on the right. The
 * entry's state drives everything: `Status` picks the text or progress bar, and the row shows a
 * success icon, an error icon or the remove button. The picture starts as a placeholder and is
 * replaced once `useThumbnailUrl` has found an address that the image can load.
 */
import { memo, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { fileStore } from '@/platform/files/fileStore';
import { CoverImage } from '@/platform/screen/CoverImage';
import { convertSize } from '@/services/texts/fileNames';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Text } from '@/ui/components/Text';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import { Icon } from '@/ui/icons/Icon';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { UploadingProgressBar } from './UploadingProgressBar';
import type { UploadEntry } from './uploadQueue';

export const UPLOAD_HEIGHT_ITEM = 48;

const PICTURE = { width: 44, height: 44, borderRadius: 4 };
/** The proportions of a page, within the space of a thumbnail. */
const PLACEHOLDER = { width: 34, height: 44, marginLeft: 5, marginRight: 5 };

/**
 * Resolves a stored thumbnail to something an image can show. A failed lookup is ignored, so the
 * row keeps its placeholder.
 */
function useThumbnailUrl(uri?: string) {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    // Lookups can finish out of order or after unmounting. Cleanup clears this flag, so only the
    // latest one sets the state.
    let isCurrent = true;
    if (uri) {
      fileStore.imageUri(uri).then(
        (found) => isCurrent && setUrl(found),
        () => {},
      );
    }
    return () => {
      isCurrent = false;
    };
  }, [uri]);
  return url;
}

/**
 * Shows the total size after success, the failure text after an error, and otherwise progress.
 */
function Status({ state, progress, failure }: UploadEntry) {
  if (state === 'succeeded') return <Text type="caption_normal">{convertSize(progress.total)}</Text>;
  if (state === 'failed') {
    return (
      <Text
        type="caption_normal"
        color={Colors.ERROR}
        numberOfLines={3}
        style={styles.failure}
        accessibilityRole="alert"
      >
        {failure}
      </Text>
    );
  }
  // What remains besides uploading is `waiting`, shown as compressing.
  return state === 'uploading' ? (
    <UploadingProgressBar {...progress} />
  ) : (
    <Text type="caption_normal" gray>
      Compressing...
    </Text>
  );
}

interface UploadingItemProps {
  entry: UploadEntry;
  onRemove: (id: string) => void;
}

/**
 * The row renders again only if `entry` or `onRemove` is a different reference, so a changed entry
 * has to be a new object.
 */
export const UploadingItem = memo(function UploadingItem({ entry, onRemove }: UploadingItemProps) {
  const { file, state, progress, thumbnail } = entry;
  const picture = useThumbnailUrl(thumbnail);
  // Remembers which address failed instead of a plain flag, so a different thumbnail gets its own
  // attempt.
  const [failedThumbnail, setFailedThumbnail] = useState<string>();
  const isDrawn = picture && picture !== failedThumbnail;
  // All bytes are out but the upload hasn't been reported as finished. Removing is disabled for
  // this stretch: at 500 of 500 the button is dimmed, at 499 it still works.
  const isSent = state === 'uploading' && progress.loaded >= progress.total;
  return (
    <View style={styles.line}>
      <CoverImage
        source={isDrawn ? picture : ImageAssets.THUMBNAIL_PDF}
        onError={() => setFailedThumbnail(picture)}
        style={isDrawn ? PICTURE : PLACEHOLDER}
      />
      <View style={styles.middle}>
        <Text type="body2_medium" numberOfLines={1}>
          {file.name}
        </Text>
        <Status {...entry} />
      </View>
      {state === 'succeeded' && <Icon name="basic-check-secondary-60" color={Colors.SUCCESS_60} />}
      {state === 'failed' && <Icon name="basic-error-red" color={Colors.ERROR} />}
      {(state === 'waiting' || state === 'uploading') && (
        <ScaleTouchable
          onPress={() => {
            // Runs before the removal, because the next row can move up under the finger and a
            // second tap would then hit its button.
            tapGuard.blockSlowDoubleTap();
            onRemove(file.id);
          }}
          disabled={isSent}
          style={isSent && styles.dimmed}
          accessibilityLabel={`Remove ${file.name}`}
        >
          <Icon name="basic-cancel-upload-document" />
        </ScaleTouchable>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  line: { height: UPLOAD_HEIGHT_ITEM, flexDirection: 'row', alignItems: 'center' },
  middle: { flex: 1, marginHorizontal: 12 },
  // Two lines fit into the row. A third reaches into the gaps between the rows.
  failure: { lineHeight: 14 },
  dimmed: { opacity: 0.4 },
});
