/*
 * Opens the app's store page; every platform other than iOS gets `CH_PLAY`.
 */
import { openExternalLink } from '@/platform/externalLinks';
import { isIOS } from '@/platform/platformInfo';
import { APP_STORE, CH_PLAY } from '@/platform/settings/externalPages';

export const openStorePage = () => {
  openExternalLink(isIOS ? APP_STORE : CH_PLAY);
};
