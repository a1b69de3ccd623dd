import Constants from 'expo-constants';

type Receiver = 'firebase' | 'braze' | 'facebook' | 'replay';

/** The outside services that this build names, as app.config.ts found them. The packages of all others aren't linked. */
export const namedReceivers: Receiver[] = Constants.expoConfig?.extra?.receivers ?? [];
