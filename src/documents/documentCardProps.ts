/** What both forms of a document in a list draw. */
export interface DocumentCardProps {
  name: string;
  ownerName: string;
  date: string;
  service?: string;
  thumbnail?: string | null;
  isStarred: boolean;
  isSelected: boolean;
  isMultipleMode: boolean;
  onPress: () => void;
  onLongPress: () => void;
  onPressMenu: () => void;
}
