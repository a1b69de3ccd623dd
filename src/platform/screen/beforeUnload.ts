/** Not needed on phones, where the app keeps running in the background. */
export const warnBeforeUnload = () => () => {};
