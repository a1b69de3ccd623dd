/*
 * Picks the image and text to show when a tab has loaded but contains no documents. Each tab can
 * have its own notice, and Starred has a second one for when it still lists folders.
 */
import type { ImageSourcePropType } from 'react-native';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { ListNotice } from '@/ui/components/ListNotice';
import { ImageAssets } from '@/ui/images/imageAssets';

interface EmptyState {
  image: ImageSourcePropType;
  /**
   * Left out for Shared, whose notice is a single sentence.
   */
  title?: string;
  text: string;
}

/**
 * Also the fallback for tabs without an entry below, which are Team and Zurava.
 */
const noFiles = { image: ImageAssets.EMPTY_DATA, title: 'No files here!', text: 'Upload files to get started.' };

const emptyStates: Partial<Record<DocumentFilterTypes, EmptyState>> = {
  [DocumentFilterTypes.MyDocument]: { ...noFiles, image: ImageAssets.EMPTY_DOCS },
  [DocumentFilterTypes.Shared]: { image: ImageAssets.EMPTY_DATA, text: 'Files shared with you will appear here.' },
  [DocumentFilterTypes.Starred]: {
    image: ImageAssets.EMPTY_DATA,
    title: 'No starred files or folders.',
    text: 'Tap the star icon in the details panel of a file or folder\nto add it to this list.',
  },
};

const noStarredFiles: EmptyState = {
  image: ImageAssets.EMPTY_DATA,
  title: 'No starred files.',
  text: 'Tap the star icon in the details panel of a file to add it\nto this list.',
};

interface EmptyDocumentListProps {
  tab: DocumentFilterTypes;
  hasFolders: boolean;
}

export function EmptyDocumentList({ tab, hasFolders }: EmptyDocumentListProps) {
  // With starred folders in view, the usual "No starred files or folders." would be wrong.
  const areFoldersStarred = tab === DocumentFilterTypes.Starred && hasFolders;
  return <ListNotice {...(areFoldersStarred ? noStarredFiles : (emptyStates[tab] ?? noFiles))} />;
}
