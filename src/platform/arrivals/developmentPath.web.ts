import { isProduction } from '../settings/configuration';
import { loadedPath } from '../settings/loadedUrl';

/** The URL path at app start. It lets developers open a screen without signing in. */
export const developmentPath: string = isProduction ? '' : loadedPath.replace(/\/+$/, '');
