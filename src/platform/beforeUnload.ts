/** A phone's app goes on in the background. */
export const warnBeforeUnload = () => () => {};
