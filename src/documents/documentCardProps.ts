/** Props shared by the list row and the grid tile of a document. */
export interface DocumentCardProps {
  name: string;
  ownerName: string;
  date: string;
  service?: string;
  thumbnail?: string;
  isStarred: boolean;
  isSelected: boolean;
  isMultipleMode: boolean;
  onPress: () => void;
  onLongPress: () => void;
  onPressMenu: () => void;
}
