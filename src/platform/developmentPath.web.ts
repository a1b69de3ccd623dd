import { isProduction } from './configuration';
import { loadedPath } from './pageAddress';

/** The browser's address at start, by which developers open a page without signing in. */
export const developmentPath: string = isProduction ? '' : loadedPath.replace(/\/+$/, '');
