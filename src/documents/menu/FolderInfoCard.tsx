/*
 * Fills a SummaryCard with a folder's data. An empty createdAt is passed on as it is, so the card
 * never gets a "Creation date:" label without a date.
 */
import { Folder } from '../Folder';
import { type Starrable, SummaryCard } from '../SummaryCard';

interface FolderInfoCardProps extends Starrable {
  color?: string;
  name?: string;
  /** Formatted for display. */
  createdAt: string;
}

export const FolderInfoCard = ({ color, name, createdAt, listUserStar, currentUser }: FolderInfoCardProps) => (
  <SummaryCard
    image={<Folder color={color} />}
    name={name}
    detail={createdAt && `Creation date: ${createdAt}`}
    listUserStar={listUserStar}
    currentUser={currentUser}
  />
);
