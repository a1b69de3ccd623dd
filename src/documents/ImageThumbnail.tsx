import { memo, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { Picture } from '@/platform/Picture';
import { ImageAssets } from '@/ui/images/imageAssets';
import { Colors } from '@/ui/theme/colors';
import { getThumbnail } from './documentAddresses';

interface ImageThumbnailProps {
  widthImage: number;
  heightImage: number;
  thumbnailUrl?: string | null;
}

/** Above this width the placeholder is drawn at the size for tiles. */
const SMALL = 44;
/** Inside a frame with corners of 8. */
const RADIUS = 7;

/** The first page of a document, or a blank sheet where there is none. */
export const ImageThumbnail = memo(function ImageThumbnail({
  widthImage: width,
  heightImage: height,
  thumbnailUrl,
}: ImageThumbnailProps) {
  const [failedUrl, setFailedUrl] = useState<string>();
  if (thumbnailUrl && thumbnailUrl !== failedUrl) {
    return (
      <Picture
        source={getThumbnail(thumbnailUrl)}
        width={width}
        height={height}
        borderRadius={RADIUS}
        onError={() => setFailedUrl(thumbnailUrl)}
      />
    );
  }
  return (
    <View style={[styles.placeholder, { width, height }]}>
      <Image source={ImageAssets.DOCUMENT_THUMBNAIL} style={width > SMALL ? styles.largeSheet : styles.smallSheet} />
    </View>
  );
});

const styles = StyleSheet.create({
  placeholder: {
    borderRadius: RADIUS,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.SECONDARY_20,
  },
  largeSheet: { width: 28, height: 38 },
  smallSheet: { width: 18, height: 24 },
});
