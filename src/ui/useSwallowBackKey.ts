import { useBackKey } from './useBackKey';

/** For a screen that must not be left: the Android back key does nothing on it. */
export const useSwallowBackKey = () => useBackKey(() => {});
