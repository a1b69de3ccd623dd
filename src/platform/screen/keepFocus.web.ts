import type { ViewProps } from 'react-native';

/** Browsers move the focus on mousedown, before the press event. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() } as ViewProps;
