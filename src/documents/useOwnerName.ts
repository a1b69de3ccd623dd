import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import type { DocumentData } from '@/state/records';
import { useAppSelector } from '@/state/storeHooks';

/** The records in the lists keep the name that their owner had; of one's own the newest is known. */
export const useOwnerName = ({ ownerId, ownerName }: DocumentData) =>
  useAppSelector((state) => {
    const { _id, name } = getCurrentUser(state);
    return (_id && _id === ownerId && name) || ownerName || 'Owner';
  });
