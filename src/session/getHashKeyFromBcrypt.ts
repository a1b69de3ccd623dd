import bcrypt from 'bcryptjs';
import { getRandomBytes } from 'expo-crypto';
import { CLIENT_WORD } from '@/platform/settings/configuration';

const COST = 10;

// On phones, bcrypt finds no source of random numbers by itself.
bcrypt.setRandomFallback((length) => Array.from(getRandomBytes(length)));

/** Computes the session's `x-mb` value. Returns an empty string on errors; the next session check tries again. */
export const getHashKeyFromBcrypt = async (userId?: string): Promise<string> => {
  if (!userId) return '';
  try {
    return await bcrypt.hash(`${userId}${CLIENT_WORD}`, await bcrypt.genSalt(COST));
  } catch {
    return '';
  }
};
