/*
 * Shows a round picture for a person or team. It tries the remote image first, then falls back to
 * the team icon, the guest picture or coloured initials, in that order. A failed load is kept in
 * state, which triggers a new render with the fallback.
 */
import { memo, useState } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { GenerateFirstLetterName, HashColorFromUserName, nameFromEmail } from '@/services/texts/textHelpers';
import { Icon } from '../icons/Icon';
import { ImageAssets } from '../images/imageAssets';
import { Colors } from '../theme/colors';
import type { TextType } from '../theme/textStyles';
import { generateUrl } from './generateUrl';
import { ImageWithDefault } from './ImageWithDefault';
import { Text } from './Text';

interface AvatarProps {
  /** Remote ID of the image. */
  source?: string | null;
  /** Name or email address, whose initials are shown if there is no image. */
  authorName?: string;
  /**
   * Applied last in each variant, so it can override the size, radius and background.
   */
  wrapperStyle?: StyleProp<ViewStyle>;
  /**
   * Affects the initials only, like `textStyle`.
   */
  type?: TextType;
  textStyle?: StyleProp<TextStyle>;
  defaultSource?: ImageSourcePropType;
  isTeam?: boolean;
  isGuest?: boolean;
}

export const Avatar = memo(function Avatar({
  source,
  authorName = '',
  wrapperStyle,
  type = 'body2_medium',
  textStyle,
  defaultSource,
  isTeam,
  isGuest,
}: AvatarProps) {
  // Stores the failed ID instead of a flag, so that a new image still gets its chance. If 'a'
  // fails, the initials appear; when `source` changes to 'b', it differs from 'a' and is loaded.
  const [failedSource, setFailedSource] = useState<string>();
  const imageStyle = [styles.circle, wrapperStyle] as StyleProp<ImageStyle>;

  if (source && source !== failedSource) {
    return (
      <ImageWithDefault
        source={{ uri: generateUrl(source) }}
        style={imageStyle}
        defaultSource={defaultSource}
        onError={() => setFailedSource(source)}
      />
    );
  }
  if (isTeam) {
    return (
      <View style={[styles.circle, styles.team, wrapperStyle]}>
        <Icon name="basic-team" />
      </View>
    );
  }
  if (isGuest) return <Image source={ImageAssets.GUEST_USER} style={imageStyle} />;
  // Colour and initials derive from the same name, so they stay consistent wherever that name is
  // given.
  const name = nameFromEmail(authorName);
  return (
    <View style={[styles.circle, { backgroundColor: HashColorFromUserName(name) }, wrapperStyle]}>
      <Text type={type} color={Colors.WHITE} aria-hidden style={textStyle}>
        {GenerateFirstLetterName(name).toUpperCase()}
      </Text>
    </View>
  );
});

/**
 * The radius is half of the 40-point side. A caller that enlarges the avatar must raise the radius
 * too, or it is no longer a circle.
 */
const styles = StyleSheet.create({
  circle: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  team: { borderWidth: 2, borderColor: Colors.WHITE, backgroundColor: Colors.NEUTRAL_20 },
});
