import { memo, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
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

/** The first page of a document, or a blank sheet where there is none. */
export const ImageThumbnail = memo(function ImageThumbnail({
  widthImage: width,
  heightImage: height,
  thumbnailUrl,
}: ImageThumbnailProps) {
  const [failedUrl, setFailedUrl] = useState<string>();
  if (thumbnailUrl && thumbnailUrl !== failedUrl) {
    return (
      <Image
        source={{ uri: getThumbnail(thumbnailUrl) }}
        resizeMode="cover"
        onError={() => setFailedUrl(thumbnailUrl)}
        style={[styles.thumbnail, { width, height }]}
      />
    );
  }
  return (
    <View style={[styles.thumbnail, styles.placeholder, { width, height }]}>
      <Image source={ImageAssets.DOCUMENT_THUMBNAIL} style={width > SMALL ? styles.largeSheet : styles.smallSheet} />
    </View>
  );
});

const styles = StyleSheet.create({
  thumbnail: { borderRadius: 7 },
  placeholder: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.SECONDARY_20 },
  largeSheet: { width: 28, height: 38 },
  smallSheet: { width: 18, height: 24 },
});
