import { useEffect } from 'react';
import { ToolTipMigrationDocumentService } from '@/organizations/toolTipMigrationDocumentService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUser, getOrgSelect } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/** Explains where the documents of a merged Zurava are now, or where uploads go, until the user confirms it. */
export function useMigrationToolTip() {
  const accessToken = useAppSelector(getAccessToken);
  const isHome = useAppSelector(getCurrentScreenState) === RouteName.DOCUMENT;
  const { migratedOrgUrl, metadata } = useAppSelector(getCurrentUser);
  const organization = useAppSelector(getOrgSelect)?.organization;
  const hasInformed = metadata?.hasInformedMyDocumentUpload;

  useEffect(() => {
    if (!isHome || !accessToken || !organization) return;
    if (organization.url === migratedOrgUrl) ToolTipMigrationDocumentService.show({ type: 1 });
    else if (hasInformed === false) ToolTipMigrationDocumentService.show({ type: 2 });
  }, [isHome, accessToken, organization, migratedOrgUrl, hasInformed]);
}
