/** The watchers that the root worker starts; one that fails is started again. */
export const workers: (() => Generator)[] = [];
