import type { BottomSheetBackgroundProps } from '@gorhom/bottom-sheet';
import { View } from 'react-native';

/** Background of a bottom sheet. Screen readers announce the library's own one as a slider. */
export const SheetPanel = ({ style }: BottomSheetBackgroundProps) => <View style={style} />;
