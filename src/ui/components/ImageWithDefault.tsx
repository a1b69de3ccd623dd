import { memo, useState } from 'react';
import { Image, type ImageSourcePropType, type ImageStyle, type StyleProp, StyleSheet, View } from 'react-native';

interface ImageWithDefaultProps {
  source?: { uri?: string; headers?: Record<string, string> } | null;
  style?: StyleProp<ImageStyle>;
  /** Shown until the image has loaded, or if loading fails. */
  defaultSource?: ImageSourcePropType;
  onError?: () => void;
}

export const ImageWithDefault = memo(function ImageWithDefault({
  source,
  style,
  defaultSource,
  onError,
}: ImageWithDefaultProps) {
  const [loadedUri, setLoadedUri] = useState<string>();

  if (!source?.uri) {
    return defaultSource ? <Image source={defaultSource} resizeMode="cover" style={[styles.round, style]} /> : null;
  }
  const fail = () => {
    setLoadedUri(undefined);
    onError?.();
  };
  return (
    <View style={styles.untouchable}>
      <Image
        source={{ ...source, uri: source.uri }}
        resizeMode="cover"
        // Makes Android decode large images at a reduced size, as iOS always does.
        resizeMethod="resize"
        style={style}
        onLoad={() => setLoadedUri(source.uri)}
        onError={fail}
      />
      {defaultSource && loadedUri !== source.uri && (
        <Image source={defaultSource} resizeMode="cover" style={[styles.round, style, styles.over]} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  // Large enough to make any smaller box a circle.
  round: { borderRadius: 999 },
  over: { position: 'absolute' },
  // Browsers send no click if the pressed element is removed before the release, as the default image is after loading.
  untouchable: { pointerEvents: 'none' },
});
