/*
 * Puts the two drives behind one interface, so that the picker can list either without knowing its
 * API. Each call returns a page of uniform entries with a function for the next page, which
 * carries the query and token or cursor in its closure. The Google listing keeps nothing between
 * calls. The Dropbox listing remembers shared folders found while listing, so one instance must
 * serve both tabs.
 */
import { canBeUpload, getShortMimeTypeFromString } from '@/services/texts/fileNames';
import { type DropboxEntry, type DropboxPage, DropboxService } from './dropboxService';
import { type GoogleFile, GoogleService } from './googleService';

interface PickerItem {
  idItem: string;
  name: string;
  isFolder: boolean;
  /** The app doesn't support this file. */
  isUnavailable?: boolean;
  thumbnail?: string;
}

/**
 * The original record stays in file, because imports and Dropbox folder requests need fields that
 * PickerItem lacks.
 */
type GoogleEntry = PickerItem & { drive: 'google'; file: GoogleFile };
type DropboxPickerEntry = PickerItem & { drive: 'dropbox'; file: DropboxEntry };
export type PickerEntry = GoogleEntry | DropboxPickerEntry;

/** One page of a listing. `more` loads the next one. */
export interface PickerPage {
  entries: PickerEntry[];
  more?: () => Promise<PickerPage>;
}

/** Loads the contents of a cloud drive for the picker. */
export interface CloudListing {
  own(): Promise<PickerPage>;
  shared(): Promise<PickerPage>;
  folder(entry: PickerEntry): Promise<PickerPage>;
}

/** Drives may return files without a name. */
const withName = <File extends { name?: string | null }>(file: File) => ({ ...file, name: file.name || 'Untitled' });

export function googleListing(onlyFolder: boolean): CloudListing {
  // The next page repeats the same question with the new token. Without a token there is no more,
  // which ends the paging.
  const list = async (question: string, pageToken?: string): Promise<PickerPage> => {
    const { data } = await GoogleService.listDrive(question, onlyFolder, pageToken);
    const { files = [], nextPageToken } = data;
    return {
      entries: files.map(withName).map((file) => ({
        idItem: file.id,
        name: file.name,
        isFolder: GoogleService.isFolder(file),
        thumbnail: file.thumbnailLink,
        drive: 'google',
        file,
      })),
      more: nextPageToken ? () => list(question, nextPageToken) : undefined,
    };
  };
  return {
    // Each clause ends in "and", so it is only the start of a query. The 'root' condition keeps
    // files from subfolders out of the top level.
    own: () => list("'me' in owners  and 'root' in parents and"),
    shared: () => list('sharedWithMe and'),
    folder: ({ idItem }) => list(`'${idItem}' in parents and`),
  };
}

/**
 * An entry without '.tag' counts as neither a folder nor an unsupported file, so it can be chosen.
 */
const asDropboxItem = (file: DropboxEntry): DropboxPickerEntry => ({
  idItem: file.id,
  name: file.name,
  isFolder: file['.tag'] === 'folder',
  isUnavailable: file['.tag'] === 'file' && !canBeUpload(getShortMimeTypeFromString(file.name)),
  drive: 'dropbox',
  file,
});

export function dropboxListing(): CloudListing {
  /** Dropbox returns shared folders among the user's own files. The picker shows them under "Shared". */
  const sharedFolders = new Map<string, DropboxPickerEntry>();
  // Settles once the first page of own files has been sorted. It starts out resolved, so shared()
  // doesn't hang if own() was never called.
  let ownFiles: Promise<unknown> = Promise.resolve();

  const take = ({ entries = [], cursor, has_more }: DropboxPage): PickerPage => {
    const own = entries
      .map(withName)
      .map(asDropboxItem)
      .filter((item) => {
        const isShared = item.isFolder && 'shared_folder_id' in item.file;
        // Keyed by id, so listing the same folder again replaces its entry instead of adding a
        // second one.
        if (isShared) sharedFolders.set(item.idItem, item);
        return !isShared;
      });
    // The next page needs both the flag and a cursor to ask with.
    const isLast = !has_more || !cursor;
    return {
      entries: own,
      more: isLast ? undefined : async () => take((await DropboxService.getMoreListData(cursor)).data),
    };
  };
  const takeReceived = ({ entries = [], cursor, has_more }: DropboxPage): PickerPage => ({
    entries: entries.map(withName).map(asDropboxItem),
    more:
      has_more && cursor
        ? async () => takeReceived((await DropboxService.getMoreListDataShared(cursor)).data)
        : undefined,
  });
  const list = async (path?: string) => take((await DropboxService.getListData(path)).data);

  return {
    own() {
      const page = list();
      // The caller still gets the rejection through page. The copy kept here swallows it, so that
      // failed own files don't also make the Shared tab fail.
      ownFiles = page.catch(() => {});
      return page;
    },
    async shared() {
      // Waits for the own files too, because take() fills sharedFolders as they arrive. Reading
      // the map earlier could miss folders if the user switches tabs quickly.
      const [{ data }] = await Promise.all([DropboxService.getListDataShared(), ownFiles]);
      const received = takeReceived(data);
      // The collected folders come first, and more comes from the received files, so later pages
      // don't repeat the folders.
      return { ...received, entries: [...sharedFolders.values(), ...received.entries] };
    },
    async folder({ file }) {
      const path = 'path_lower' in file ? file.path_lower : undefined;
      // The method is async, so this becomes a rejection, which the picker shows as a failed
      // level.
      if (!path) throw new Error('cannot found folder path');
      return list(path);
    },
  };
}
