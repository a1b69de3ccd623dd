/*
 * Combines the update state from the store into one condition, and opens or closes the version
 * dialog when it changes.
 */
import { useEffect } from 'react';
import { getPackageVersion } from '@/platform/settings/appVersion';
import { NotifyNewVersionService } from '@/services/dialogs/notifyNewVersionService';
import {
  getCurrentScreenState,
  getReceiveOptionalUpdateState,
  getRequiredUpdateState,
  getSemanticVersionState,
} from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/** Offers a newer version whenever Home is in front, until the user has dismissed it. */
export function useOptionalUpdate() {
  const isRequired = useAppSelector(getRequiredUpdateState);
  const isPromptEnabled = useAppSelector(getReceiveOptionalUpdateState);
  const newest = useAppSelector(getSemanticVersionState);
  const isInFront = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  // A required update takes precedence over this offer. The prompt setting must be exactly true,
  // so an unset value counts as no, and an unknown newest version offers nothing.
  const isWanted = !isRequired && isPromptEnabled === true && !!newest && newest !== getPackageVersion() && isInFront;

  // Leaving Home closes the dialog and coming back opens it again, as long as the other conditions
  // hold. close() also runs on mount if there is nothing to offer.
  useEffect(() => {
    if (isWanted) NotifyNewVersionService.open();
    else NotifyNewVersionService.close();
  }, [isWanted]);
}
