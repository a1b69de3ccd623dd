import type { ComponentType } from 'react';

/** Mounted once for the life of the app, above the screens; a later one is drawn above an earlier one. */
export const dialogs: ComponentType[] = [];
