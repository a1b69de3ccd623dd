import { readTabSetting } from '../settings/loadedUrl';

/** Browser tests open the app with `?transitions=off`, so that they don't wait for animations. */
export const hasTransitions: boolean = readTabSetting('transitions') !== 'off';
