/**
 * Describes the files with which every simulated drive starts, as a tree of plain data.
 * `CloudDrives` walks it in order when a drive is first used, and turns each entry into a file
 * whose parent is the enclosing folder. Order matters: each later entry gets a modification time 7
 * hours older than the one before.
 */
export const folderType = 'application/vnd.google-apps.folder';
const pdf = 'application/pdf';
const office = 'application/vnd.openxmlformats-officedocument';

export type CloudSeed = {
  /**
   * Must be unique within its folder, because the file's id is computed from the account, the
   * parent's id and this name. Renaming an entry changes what its id is computed from, and apps
   * store ids.
   */
  name: string;
  mimeType: string;
  /**
   * Passed on to everything in a folder.
   */
  isShared?: boolean;
  /** The user can read but not change this file or, for a folder, anything in it. */
  isReadOnly?: boolean;
  /**
   * Reported until the content is first read; then the real size replaces it. Defaults to 24,000.
   */
  size?: number;
  /**
   * Applies to this entry only and, unlike the two flags, isn't passed on to a folder's content.
   */
  refusal?: number;
  content?: CloudSeed[];
};

/**
 * Nine months give 27 statements and 18 minutes, so both listings exceed a page of 20.
 */
const months = ['January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September'];

/** Enough files for several pages of a listing. */
const statements: CloudSeed[] = [2024, 2025, 2026].flatMap((year) =>
  months.map((month) => ({ name: `Statement ${month} ${year}.pdf`, mimeType: pdf })),
);

/** Files in every simulated drive. Some can't be downloaded; their names say why. */
export const cloudSeed: CloudSeed[] = [
  { name: 'Bank statements', mimeType: folderType, content: statements },
  {
    name: 'Photos',
    mimeType: folderType,
    content: ['Harbour.png', 'Mountain hut.png', 'Old town.png'].map((name) => ({ name, mimeType: 'image/png' })),
  },
  { name: 'Empty folder', mimeType: folderType, content: [] },
  { name: 'Conference Programme.pdf', mimeType: pdf },
  { name: 'Résumé Größe A4.pdf', mimeType: pdf },
  { name: 'Floor plan.png', mimeType: 'image/png' },
  { name: 'Guest List.xlsx', mimeType: `${office}.spreadsheetml.sheet` },
  { name: 'Speech.docx', mimeType: `${office}.wordprocessingml.document` },
  { name: 'Notes.txt', mimeType: 'text/plain' },
  { name: 'Aerial survey.pdf', mimeType: pdf, size: 201 * 1024 * 1024 },
  { name: 'Session ends here.pdf', mimeType: pdf, refusal: 401 },
  { name: 'Not for you.pdf', mimeType: pdf, refusal: 403 },
  { name: 'Deleted meanwhile.pdf', mimeType: pdf, refusal: 404 },
  {
    name: 'Choir',
    mimeType: folderType,
    isShared: true,
    content: [
      { name: 'Concert Schedule.pdf', mimeType: pdf },
      { name: 'Sheet Music.pdf', mimeType: pdf },
    ],
  },
  {
    name: 'Town archive',
    mimeType: folderType,
    isShared: true,
    isReadOnly: true,
    content: [{ name: 'Harbour map 1890.pdf', mimeType: pdf }],
  },
  { name: 'Neighbourhood Newsletter.pdf', mimeType: pdf, isShared: true },
  ...[2025, 2026].flatMap((year) =>
    months.map((month) => ({ name: `Minutes ${month} ${year}.pdf`, mimeType: pdf, isShared: true, isReadOnly: true })),
  ),
  { name: 'Bridge inspection.pdf', mimeType: pdf, isShared: true },
  { name: 'Allotment plan.png', mimeType: 'image/png', isShared: true },
  { name: 'Regatta Results.pdf', mimeType: pdf, isShared: true },
];
