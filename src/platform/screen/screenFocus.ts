import type { View } from 'react-native';

/** Does nothing on phones: they have no keyboard focus, and screen readers follow the navigator. */
export const showScreen = (_view: View) => () => {};
