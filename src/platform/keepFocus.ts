import type { ViewProps } from 'react-native';

/** For a view whose presses leave the keyboard focus where it is; phones need nothing for it. */
export const keepFocus: ViewProps = {};
