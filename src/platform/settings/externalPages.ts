import { buildSettings } from './buildSettings';
import { serviceUrl } from './configuration';

const page = (setting: string | undefined, name: string) => setting || `${serviceUrl}/pages/${name}`;

export const APP_STORE = page(buildSettings.APP_STORE, 'app-store');
export const CH_PLAY = page(buildSettings.CH_PLAY, 'play-store');
export const CONTACT_SUPPORT = page(buildSettings.CONTACT_SUPPORT, 'support');
export const DELETE_ACCOUNT = page(buildSettings.DELETE_ACCOUNT, 'delete-account');
/** No trailing slash: this app handles the web app's "/" on Android, since invitations link to it. */
export const DOMAIN_TAVIX = page(buildSettings.DOMAIN_TAVIX, 'web-app').replace(/\/$/, '');
export const GUIDE = page(buildSettings.GUIDE, 'guide');
export const HELP_CENTER = page(buildSettings.HELP_CENTER, 'help');
export const TERMS_OF_USE = page(buildSettings.TERMS_OF_USE, 'terms');
