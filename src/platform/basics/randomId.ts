import { getRandomValues } from 'expo-crypto';
import { v4 } from 'uuid';

/**
 * Returns a random UUID (version 4). The random bytes are passed in, because JavaScript on phones has no
 * `crypto.getRandomValues`.
 */
export const randomId = () => v4({ random: getRandomValues(new Uint8Array(16)) });
