import { openExternalLink } from '@/platform/externalLinks';
import { APP_STORE, CH_PLAY } from '@/platform/externalPages';
import { isIOS } from '@/platform/platformFacts';

export const openStorePage = () => {
  openExternalLink(isIOS ? APP_STORE : CH_PLAY);
};
