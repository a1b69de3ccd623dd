/** Keys of the placeholders in lists that are still loading. */
export const fakeListDataSkeleton = Array.from({ length: 20 }, (_, index) => index + 1);
