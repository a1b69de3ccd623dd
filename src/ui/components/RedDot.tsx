import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Colors } from '../theme/colors';

interface RedDotProps {
  size?: number;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Marks unread content, in the top right corner of the parent. */
export const RedDot = ({ size = 8, containerStyle }: RedDotProps) => (
  <View
    style={[
      {
        position: 'absolute',
        top: 0,
        right: 0,
        width: size,
        height: size,
        borderRadius: size / 2,
        backgroundColor: Colors.PRIMARY,
      },
      containerStyle,
    ]}
  />
);
