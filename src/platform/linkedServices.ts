import Constants from 'expo-constants';

type Service = 'firebase' | 'braze' | 'facebook' | 'replay' | 'branch';

/** The outside services that this build names, as app.config.ts found them. The packages of all others aren't linked. */
export const linkedServices: Service[] = Constants.expoConfig?.extra?.services ?? [];
