import { createHash, randomUUID } from 'node:crypto';
import { numberFrom } from '../storage/png';
import type { Storage, StoredFile } from '../storage/Storage';
import { sampleImage, samplePdf } from '../storage/samples';
import { thumbnailOf } from '../storage/thumbnail';
import type { Provider } from './CloudAccounts';
import { type CloudSeed, cloudSeed, folderType } from './cloudSeed';

export type CloudFile = {
  id: string;
  name: string;
  mimeType: string;
  /** Null at the top level. */
  parentId: string | null;
  isShared: boolean;
  isReadOnly?: boolean;
  modifiedAt: number;
  size: number;
  key: string;
  /** Changes with the content. */
  version: string;
  /** Dropbox's `content_hash`: a hash of the hashes of all 4 MB blocks. */
  contentHash: string;
  /** HTTP status with which downloads of this file fail. */
  refusal?: number;
};

export type Drive = Map<string, CloudFile>;

const hour = 3600 * 1000;
const BLOCK = 4 * 1024 * 1024;
/** Seeded files are generated on first use. Until then, they have random hashes. */
const sumsOf = (content: Uint8Array = Buffer.from(randomUUID())) => {
  const whole = createHash('sha256');
  for (let start = 0; start < content.length; start += BLOCK) {
    whole.update(
      createHash('sha256')
        .update(content.subarray(start, start + BLOCK))
        .digest(),
    );
  }
  return { version: createHash('md5').update(content).digest('hex'), contentHash: whole.digest('hex') };
};
const emptyArchive = new Uint8Array([0x50, 0x4b, 5, 6, ...Array(18).fill(0)]);

async function makeContent(name: string, mimeType: string): Promise<StoredFile> {
  if (mimeType === 'application/pdf') return samplePdf(name, 'Cloud drive');
  if (mimeType === 'image/png') return sampleImage(name);
  return { bytes: emptyArchive, mimeType };
}

/** Files of the simulated drives. Each drive is created on first use. */
export class CloudDrives {
  private readonly drives = new Map<string, Drive>();

  constructor(private readonly storage: Storage) {}

  of(provider: Provider, email: string): Drive {
    const name = `${provider} ${email}`;
    const drive = this.drives.get(name) ?? new Map();
    if (!this.drives.has(name)) {
      this.drives.set(name, drive);
      this.fill(drive, name, cloudSeed, null, false);
    }
    return drive;
  }

  private fill(drive: Drive, account: string, seeds: CloudSeed[], parent: CloudFile | null, isShared: boolean) {
    for (const seed of seeds) {
      const given = {
        // Ids must survive a restart, because the app stores them in its documents.
        id: numberFrom(`${account}/${parent?.id}/${seed.name}`).toString(36).padStart(8, 'x'),
        name: seed.name,
        mimeType: seed.mimeType,
        parentId: parent?.id ?? null,
        isShared: isShared || Boolean(seed.isShared),
        isReadOnly: parent?.isReadOnly || seed.isReadOnly,
        refusal: seed.refusal,
        modifiedAt: Date.now() - drive.size * 7 * hour,
      };
      const file = this.add(drive, given, undefined, seed.size);
      if (seed.content) this.fill(drive, account, seed.content, file, file.isShared);
    }
  }

  add(
    drive: Drive,
    given: Omit<CloudFile, 'key' | 'size' | keyof ReturnType<typeof sumsOf>>,
    content?: Uint8Array,
    size = 24_000,
  ): CloudFile {
    const key = this.storage.newKey('cloud');
    const file: CloudFile = { ...given, key, ...sumsOf(content), size: content?.length ?? size };
    if (content) this.storage.put(key, { bytes: content, mimeType: file.mimeType });
    else if (file.mimeType !== folderType) this.storage.makeLater(key, () => makeContent(file.name, file.mimeType));
    drive.set(file.id, file);
    return file;
  }

  write(file: CloudFile, bytes: Uint8Array) {
    this.storage.put(file.key, { bytes, mimeType: file.mimeType });
    Object.assign(file, { size: bytes.length, ...sumsOf(bytes), modifiedAt: Date.now() });
  }

  /** Also updates the size and hashes, which are unknown until a seeded file has been generated. */
  async read(file: CloudFile): Promise<StoredFile | undefined> {
    const content = await this.storage.get(file.key);
    if (content) Object.assign(file, { size: content.bytes.length, ...sumsOf(content.bytes) });
    return content;
  }

  /** Returns undefined for password-protected PDFs and for files that are neither PDFs nor images. */
  async thumbnail(file: CloudFile): Promise<StoredFile | undefined> {
    if (file.mimeType === 'application/pdf') return thumbnailOf(this.storage, file.key).catch(() => undefined);
    return file.mimeType === 'image/png' ? this.read(file) : undefined;
  }

  /** Finds a file by its storage key, for URLs without a token, such as those of thumbnails. */
  byKey(key: string): CloudFile | undefined {
    for (const drive of this.drives.values()) {
      for (const file of drive.values()) if (file.key === key) return file;
    }
    return undefined;
  }

  clear() {
    this.drives.clear();
  }
}
