import { getRandomValues } from 'expo-crypto';
import { v4 } from 'uuid';

/** A random version 4 UUID. The bytes are handed in, since phones have no random source of their own in scripts. */
export const randomId = () => v4({ random: getRandomValues(new Uint8Array(16)) });
