import type { ViewProps } from 'react-native';

/** Props for views that shouldn't take keyboard focus when pressed. Only browsers need them. */
export const keepFocus: ViewProps = {};
