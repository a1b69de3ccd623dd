import { useEffect } from 'react';
import { addBackHandler } from '@/platform/backKey';

/** For a screen that must not be left: the Android back key does nothing while it is mounted. */
export const useSwallowBackKey = () => useEffect(() => addBackHandler(() => true), []);
