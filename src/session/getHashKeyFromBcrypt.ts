import bcrypt from 'bcryptjs';
import { getRandomBytes } from 'expo-crypto';
import { CLIENT_WORD } from '@/platform/configuration';

const COST = 10;

// Phones offer no random source that bcrypt finds by itself.
bcrypt.setRandomFallback((length) => Array.from(getRandomBytes(length)));

/** The `x-mb` value of a session; empty for no user and after any failure, so that the next check computes it again. */
export const getHashKeyFromBcrypt = async (userId?: string): Promise<string> => {
  if (!userId) return '';
  try {
    return await bcrypt.hash(`${userId}${CLIENT_WORD}`, await bcrypt.genSalt(COST));
  } catch {
    return '';
  }
};
