/*
 * Draws a thumbnail at the size given by the caller and falls back to a placeholder of that same
 * size when there is no address or loading fails. The error handler stores the failed address, and
 * the render that follows picks the placeholder.
 */
import { memo, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { CoverImage } from '@/platform/screen/CoverImage';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { getThumbnail } from './documentUrls';

interface ImageThumbnailProps {
  /** Including the border. */
  widthImage: number;
  heightImage: number;
  thumbnailUrl?: string;
}

/** Wider thumbnails use the large placeholder. */
const SMALL = 46;

/**
 * Shared by picture and placeholder, so a failed load changes neither border nor corners. The
 * placeholder style comes later in its array and replaces the background.
 */
const frame = {
  borderRadius: 8,
  borderWidth: 1,
  borderColor: Colors.NEUTRAL_20,
  backgroundColor: Colors.NEUTRAL_10,
} as const;

/** Shows the first page of a document, or a placeholder if there is no thumbnail. */
export const ImageThumbnail = memo(function ImageThumbnail({
  widthImage: width,
  heightImage: height,
  thumbnailUrl,
}: ImageThumbnailProps) {
  // Holds the address and not just a flag: a new `thumbnailUrl` differs from it and is tried,
  // while the failed one is not requested again.
  const [failedUrl, setFailedUrl] = useState<string>();
  if (thumbnailUrl && thumbnailUrl !== failedUrl) {
    return (
      <CoverImage
        source={getThumbnail(thumbnailUrl)}
        onError={() => setFailedUrl(thumbnailUrl)}
        style={{ ...frame, width, height }}
      />
    );
  }
  // The limit itself still counts as small: a width of 46 gets the 18 by 24 sheet, 47 the 28 by 38
  // one.
  return (
    <View style={[frame, styles.placeholder, { width, height }]}>
      <Image source={ImageAssets.DOCUMENT_THUMBNAIL} style={width > SMALL ? styles.largeSheet : styles.smallSheet} />
    </View>
  );
});

const styles = StyleSheet.create({
  placeholder: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.SECONDARY_20,
    pointerEvents: 'none',
  },
  largeSheet: { width: 28, height: 38 },
  smallSheet: { width: 18, height: 24 },
});
