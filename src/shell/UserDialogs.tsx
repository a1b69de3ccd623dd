import { useState } from 'react';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { userDialogs } from './dialogs';
import { Mounted } from './Mounted';

/** Remounts the dialogs on sign-out, which resets them. Not on sign-in, because that may open one at once. */
export function UserDialogs() {
  const userId = useAppSelector(getCurrentUserId);
  const [session, setSession] = useState({ userId, signOutCount: 0 });
  if (session.userId !== userId) {
    setSession({ userId, signOutCount: session.signOutCount + (session.userId ? 1 : 0) });
  }
  return <Mounted key={session.signOutCount} components={userDialogs} />;
}
