/**
 * Fixed here, while the web variant reads it from a tab setting.
 */
export const hasTransitions = true;
