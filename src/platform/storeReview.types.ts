/** The store's own question for a rating, inside the app. */
export interface StoreReview {
  isAvailable(): Promise<boolean>;
  request(): Promise<void>;
}
