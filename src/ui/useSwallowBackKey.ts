import { useBackKey } from './useBackKey';

/** Disables the Android Back key on screens that the user must not leave. */
export const useSwallowBackKey = () => useBackKey(() => {});
