import type { View } from 'react-native';

/** Does nothing on phones. In browsers, an iframe with the focus passes Escape on to the dialog around it. */
export const passOnEscape = () => {};

/** Does nothing on phones: they have no keyboard focus, and screen readers use accessibility properties. */
export const trapFocus = (_layer: View, _onEscape: () => void) => () => {};
