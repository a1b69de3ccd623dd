/** Empty on phones, where the app has no URL. */
export const developmentPath = '';
