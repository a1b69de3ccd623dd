import type { StoreReview } from './storeReview.types';

/** A browser has no store to ask for it. */
export const storeReview: StoreReview = { isAvailable: async () => false, request: async () => {} };
