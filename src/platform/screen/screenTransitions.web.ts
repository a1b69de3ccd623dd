import { readTabSetting } from '../settings/pageAddress';

/** Browser tests open the app with `?transitions=off`, so that they don't wait for animations. */
export const hasTransitions: boolean = readTabSetting('transitions') !== 'off';
