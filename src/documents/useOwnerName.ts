import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';

/** Lists may contain an outdated owner name. For the user's own documents, we know the current one. */
export const useOwnerName = ({ ownerId, ownerName }: DocumentData) =>
  useAppSelector((state) => {
    const { _id, name } = getCurrentUser(state);
    return (_id && _id === ownerId && name) || ownerName || 'Owner';
  });
