import type { View } from 'react-native';

/** Phones have no keyboard focus to keep: their screen readers follow the navigator. */
export const showScreen = (_view: View) => () => {};
