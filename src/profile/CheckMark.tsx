import type { ColorValue } from 'react-native';
import { View } from 'react-native';
import { Icon } from '@/ui/icons/Icon';
import { Colors } from '@/ui/theme/colors';

interface Props {
  isChecked: boolean;
  color?: ColorValue;
}

/** Takes up space while unchecked, so that the text beside it doesn't move. */
export const CheckMark = ({ isChecked, color = Colors.PRIMARY }: Props) => (
  <View style={{ width: 24, height: 24 }}>{isChecked && <Icon name="basic-check" color={color} />}</View>
);
