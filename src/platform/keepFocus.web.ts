import type { ViewProps } from 'react-native';

/** A browser takes the focus from a field as soon as the button goes down elsewhere, before there is a press. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as ViewProps;
