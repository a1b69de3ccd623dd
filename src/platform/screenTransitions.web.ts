import { readTabSetting } from './pageAddress';

/** Browser tests open the app with ?transitions=off and needn't wait for movement. */
export const hasTransitions: boolean = readTabSetting('transitions') !== 'off';
