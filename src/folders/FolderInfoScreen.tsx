/*
 * Shows the details of one folder, read only. The id from the route goes to a shared hook together
 * with the fetch function, and the rows are drawn from what it returns, with blanks until the
 * folder is there.
 */
import { formatDay } from '@/documents/formatDay';
import { InfoPage, InfoRow, LocationLabel } from '@/documents/InfoPage';
import { useInfo } from '@/documents/useInfo';
import { DocumentTypes } from '@/state/document/documentEnums';
import type { FolderData } from '@/state/records';
import { DateFormats } from '@/ui/theme/dateFormats';
import { queryGetFolderDetail } from './foldersApi';

/**
 * A null from the server becomes undefined, the one form of "no folder" that the rows expect.
 */
const fetchFolder = async (folderId: string) =>
  (await queryGetFolderDetail(folderId)).data?.getFolderDetail ?? undefined;

/**
 * Anything that is neither team nor organization gets the personal icon, including a folder
 * without belongsTo.
 */
function iconOf({ belongsTo }: FolderData) {
  if (belongsTo?.type === DocumentTypes.OrganizationTeam) return 'location-team';
  return belongsTo?.type === DocumentTypes.Organization ? 'location-org' : 'location-personal';
}

const FolderInfoRows = ({ folder }: { folder?: FolderData }) => (
  <>
    <InfoRow label="Folder name" isTall hasDivider>
      {folder?.name ?? ''}
    </InfoRow>
    <InfoRow label="Location">
      {folder && <LocationLabel name={folder.belongsTo?.location?.name} icon={iconOf(folder)} />}
    </InfoRow>
    <InfoRow label="Creator">{folder?.ownerName ?? ''}</InfoRow>
    <InfoRow label="Creation Date">{formatDay(folder?.createdAt, DateFormats.MMDDYY)}</InfoRow>
    <InfoRow label="Documents number">{folder ? String(folder.totalDocument ?? 0) : ''}</InfoRow>
  </>
);

export function FolderInfo({ route }: { route: { params?: { folderId?: string } } }) {
  const { facts, isLoading } = useInfo(fetchFolder, route.params?.folderId);
  return (
    <InfoPage title="Folder Info" isLoading={isLoading}>
      <FolderInfoRows folder={facts} />
    </InfoPage>
  );
}
