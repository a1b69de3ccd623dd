import type { View } from 'react-native';

/** Phones have no keyboard focus to keep: their screen readers follow the dialog's own marks. */
export const holdFocus = (_layer: View, _onEscape: () => void) => () => {};
