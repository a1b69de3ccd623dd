/*
 * Selects the whole rating slice, with both the source and the prompt flag.
 */
import { createFieldSelector } from '../createDeepEqualSelector';

export const getRatingState = createFieldSelector((state) => state.rating);
