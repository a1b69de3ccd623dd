/*
 * Reads the signed-in user from the store afresh at each call.
 */
import { getState } from '@/services/storeAccess';

export const signedInUser = () => getState().authentication.currentUser;
