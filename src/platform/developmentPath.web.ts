import { isProduction } from './configuration';

/** The browser's address at start, by which developers open a page without signing in. */
export const developmentPath: string = isProduction ? '' : window.location.pathname.replace(/\/+$/, '');
