/** A phone opens the app and nothing else. */
export const developmentPath = '';
