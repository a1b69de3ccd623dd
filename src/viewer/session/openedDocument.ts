/*
 * Reads the open document and the signed-in user from the store at each call.
 */
import { getState } from '@/services/storeAccess';

export const openedDocument = () => getState().document.documentDetail;
export const signedInUser = () => getState().authentication.currentUser;
