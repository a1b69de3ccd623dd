import { formatDay } from '@/documents/formatDay';
import { Fact, InfoPage, Place } from '@/documents/InfoPage';
import { useInfo } from '@/documents/useInfo';
import { DocumentTypes } from '@/state/document/documentEnums';
import type { FolderData } from '@/state/records';
import { DateFormats } from '@/ui/theme/dateFormats';
import { queryGetFolderDetail } from './foldersApi';

const askFolder = async (folderId: string) => (await queryGetFolderDetail(folderId)).data?.getFolderDetail ?? undefined;

function iconOf({ belongsTo }: FolderData) {
  if (belongsTo?.type === DocumentTypes.OrganizationTeam) return 'location-team';
  return belongsTo?.type === DocumentTypes.Organization ? 'location-org' : 'location-personal';
}

const Facts = ({ folder }: { folder?: FolderData }) => (
  <>
    <Fact label="Folder name" isTall hasDivider>
      {folder?.name ?? ''}
    </Fact>
    <Fact label="Location">{folder && <Place name={folder.belongsTo?.location?.name} icon={iconOf(folder)} />}</Fact>
    <Fact label="Creator">{folder?.ownerName ?? ''}</Fact>
    <Fact label="Creation Date">{folder?.createdAt ? formatDay(folder.createdAt, DateFormats.MMDDYY) : ''}</Fact>
    <Fact label="Documents number">{folder ? String(folder.totalDocument ?? 0) : ''}</Fact>
  </>
);

export function FolderInfo({ route }: { route: { params?: { folderId?: string } } }) {
  const { facts, isLoading } = useInfo(askFolder, route.params?.folderId);
  return (
    <InfoPage title="Folder Info" isLoading={isLoading}>
      <Facts folder={facts} />
    </InfoPage>
  );
}
