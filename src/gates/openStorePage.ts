import { openExternalLink } from '@/platform/externalLinks';
import { APP_STORE, CH_PLAY } from '@/platform/externalPages';
import { isIOS } from '@/platform/platformInfo';

export const openStorePage = () => {
  openExternalLink(isIOS ? APP_STORE : CH_PLAY);
};
