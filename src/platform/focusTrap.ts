import type { View } from 'react-native';

/** For a frame that has the focus, and so hears the key in place of the dialog around it. */
export const passOnEscape = () => {};

/** Phones have no keyboard focus to keep: their screen readers follow the dialog's own marks. */
export const trapFocus = (_layer: View, _onEscape: () => void) => () => {};
