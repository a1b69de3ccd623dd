import { useWindowDimensions } from 'react-native';

/** Limits the height of a picture, so that a low window has room for the buttons below it. */
export const usePictureHeight = (size: number) => Math.min(size, useWindowDimensions().height / 4);
