import Constants from 'expo-constants';

type Service = 'firebase' | 'braze' | 'facebook' | 'replay' | 'branch';

/** The third-party services that app.config.ts found configured. The native modules of all others aren't linked. */
export const linkedServices: Service[] = Constants.expoConfig?.extra?.services ?? [];
