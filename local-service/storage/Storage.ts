import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { fail } from '../database/errors';
import type { Settings } from '../settings';

export type StoredFile = { bytes: Uint8Array; mimeType: string };
type Method = 'GET' | 'PUT';

/** Stores files by key. Seeded files are generated on first use, so that the service starts quickly. */
export class Storage {
  private readonly files = new Map<string, StoredFile>();
  private readonly makers = new Map<string, () => Promise<StoredFile>>();
  private readonly signingKey = randomBytes(32);

  constructor(private readonly settings: Settings) {}

  newKey(folder: string, ending = ''): string {
    return `${folder}/${randomBytes(12).toString('hex')}${ending && `.${ending}`}`;
  }

  put(key: string, file: StoredFile) {
    this.makers.delete(key);
    this.files.set(key, file);
  }

  makeLater(key: string, make: () => Promise<StoredFile>) {
    this.makers.set(key, make);
  }

  async get(key: string): Promise<StoredFile | undefined> {
    const make = this.makers.get(key);
    if (!make) return this.files.get(key);
    const file = await make();
    // Don't overwrite a file that was stored under this key in the meantime.
    if (this.makers.get(key) === make) this.put(key, file);
    return this.files.get(key);
  }

  /** Returns the file synchronously. Seeded files are available only after a call of `get`. */
  getAtOnce(key: string): StoredFile | undefined {
    return this.files.get(key);
  }

  has(key: string): boolean {
    return this.files.has(key) || this.makers.has(key);
  }

  remove(key: string) {
    this.files.delete(key);
    this.makers.delete(key);
  }

  /** Returns a URL that lets one user read or write one file for a limited time. */
  sign(origin: string, key: string, method: Method, personId = ''): string {
    const expires = Math.floor(Date.now() / 1000) + this.settings.urlLifetime;
    const query = new URLSearchParams({ expires: String(expires), for: personId });
    query.set('signature', this.signature(key, method, query));
    return `${origin}/storage/signed/${key}?${query}`;
  }

  /** Returns the id of the user that the URL was signed for. Throws if the URL is invalid or expired. */
  verify(key: string, method: Method, query: URLSearchParams): string {
    const expected = Buffer.from(this.signature(key, method, query));
    const given = Buffer.from(query.get('signature') ?? '');
    const isGenuine = given.length === expected.length && timingSafeEqual(given, expected);
    if (!isGenuine) fail('forbidden_resource', 'The URL is not valid.');
    if (Number(query.get('expires')) * 1000 < Date.now()) fail('forbidden_resource', 'The URL has expired.');
    return query.get('for') ?? '';
  }

  clear() {
    this.files.clear();
    this.makers.clear();
  }

  private signature(key: string, method: Method, query: URLSearchParams): string {
    const content = [method, key, query.get('expires'), query.get('for')].join('\n');
    return createHmac('sha256', this.signingKey).update(content).digest('base64url');
  }
}
