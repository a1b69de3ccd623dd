import type { StoreReview } from './storeReview.types';

/** Not available in browsers. */
export const storeReview: StoreReview = { isAvailable: async () => false, request: async () => {} };
