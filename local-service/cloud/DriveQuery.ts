/*
 * Turns the query text of a file listing into a place and a type test, and applies both to a
 * drive. Instances come only from `read`, which gives null for text of another form. `answer`
 * gives an empty list for an unknown folder just as for an empty one, so `isAboutKnownFolder` is
 * what tells the two apart.
 */
import type { CloudFile, Drive } from './CloudDrives';
import { folderType } from './cloudSeed';

const typeTest = `mimeType ?(?:=|contains) ?'[^']+'`;
const form = new RegExp(
  String.raw`^(?:('me' in owners +and +'root' in parents)|(sharedWithMe)|'([^']+)' in parents) and +\((${typeTest}(?: or ${typeTest})*)\)$`,
);

/** Query of Google Drive's file list. Supports the three forms that the app uses: top level, shared files, folder. */
export class DriveQuery {
  private constructor(
    private readonly folder: 'root' | 'shared' | { folderId: string },
    private readonly isWanted: (mimeType: string) => boolean,
  ) {}

  static read(text: string): DriveQuery | null {
    const [, isRoot, isShared, folderId, types] = text.match(form) ?? [];
    if (!types) return null;
    const exact = [...types.matchAll(/= ?'([^']+)'/g)].map(([, type]) => type);
    const parts = [...types.matchAll(/contains '([^']+)'/g)].map(([, part]) => part);
    // A type after `=` must match as a whole, one after `contains` only as a prefix: 'image/'
    // admits image/png.
    const isWanted = (mimeType: string) => exact.includes(mimeType) || parts.some((part) => mimeType.startsWith(part));
    return new DriveQuery(isRoot ? 'root' : isShared ? 'shared' : { folderId }, isWanted);
  }

  isAboutKnownFolder(drive: Drive): boolean {
    return typeof this.folder === 'string' || drive.get(this.folder.folderId)?.mimeType === folderType;
  }

  /** Returns the matching files, folders first. */
  answer(drive: Drive): CloudFile[] {
    const isFolder = ({ mimeType }: CloudFile) => Number(mimeType === folderType);
    return [...drive.values()]
      .filter((file) => this.isHere(file) && this.isWanted(file.mimeType))
      .sort((a, b) => isFolder(b) - isFolder(a));
  }

  private isHere({ parentId, isShared }: CloudFile): boolean {
    if (typeof this.folder !== 'string') return parentId === this.folder.folderId;
    // Files in shared folders are marked as shared, too, so the test for a null parent keeps them
    // out of the top-level listings.
    return parentId === null && isShared === (this.folder === 'shared');
  }
}
