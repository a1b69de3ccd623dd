/*
 * Derives which of two tooltips applies from the session, the screen and the selected
 * organization, and keeps the tooltip service in step with the result.
 */
import { useEffect } from 'react';
import {
  ToolTipMigrationDocumentService,
  type ToolTipMigrationType,
} from '@/organizations/toolTipMigrationDocumentService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUser, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/**
 * Explains where the documents of a merged Zurava are now, or where uploads go. Shown on Home only, until the user
 * confirms it.
 */
export function useMigrationToolTip() {
  const accessToken = useAppSelector(getAccessToken);
  const isHome = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const { migratedOrgUrl, metadata } = useAppSelector(getCurrentUser);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const hasInformed = metadata?.hasInformedMyDocumentUpload;

  // The order matters: in the organization that was merged into, type 1 wins even if the upload
  // hint is still due. The strict comparison with false means that missing metadata shows nothing.
  const findType = (): ToolTipMigrationType | undefined => {
    if (!isHome || !accessToken || !organization) return undefined;
    if (organization.url === migratedOrgUrl) return 1;
    return hasInformed === false ? 2 : undefined;
  };
  const type = findType();
  // Depends on the type alone, so other changes of the user don't reopen the tooltip. A change
  // from 1 to 2 closes the first before showing the second; leaving Home or signing out just
  // closes it.
  useEffect(() => {
    if (!type) return;
    ToolTipMigrationDocumentService.show({ type });
    return () => ToolTipMigrationDocumentService.close();
  }, [type]);
}
