/** Each runs once for the life of the app, whoever is signed in. */

/** Outside the navigation container: these navigate only through NavigationService. */
export const appHooks: (() => void)[] = [];

/** Inside the navigation container. */
export const sessionHooks: (() => void)[] = [];
