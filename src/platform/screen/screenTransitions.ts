/**
 * A constant outside the browser, where a URL setting can switch it off.
 */
export const hasTransitions = true;
