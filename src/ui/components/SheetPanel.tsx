import type { BottomSheetBackgroundProps } from '@gorhom/bottom-sheet';
import { View } from 'react-native';

/** What a sheet lies on. The package's own tells screen readers of a slider. */
export const SheetPanel = ({ style }: BottomSheetBackgroundProps) => <View style={style} />;
