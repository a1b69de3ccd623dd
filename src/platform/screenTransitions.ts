/** A phone always animates. */
export const hasTransitions = true;
