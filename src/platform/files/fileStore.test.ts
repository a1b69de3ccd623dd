/*
 * Checks what `fetchFile` leaves on disk when a response is a web page, breaks off halfway or
 * arrives whole. The real `fileStore` runs against a fake `expo-file-system`, whose files are
 * entries of `mockDisk`, and against scripted `fetch` responses. Comparing the whole map also
 * reveals leftover partial downloads.
 */
import { fetch } from 'expo/fetch';
import { fileStore } from './fileStore';

/** File contents by URI. */
const mockDisk = new Map<string, string>();

jest.mock('expo/fetch', () => ({ fetch: jest.fn() }));
jest.mock('expo-file-system', () => {
  class File {
    readonly parentDirectory = { create() {} };
    readonly uri: string;
    constructor(url: string) {
      this.uri = url;
    }
    get exists() {
      return mockDisk.has(this.uri);
    }
    create() {
      // Starts with an empty text, because `writableStream` appends each piece to what is there.
      mockDisk.set(this.uri, '');
    }
    delete() {
      mockDisk.delete(this.uri);
    }
    async move(to: File) {
      mockDisk.set(to.uri, mockDisk.get(this.uri) ?? '');
      this.delete();
    }
    writableStream() {
      const write = (piece: Uint8Array) =>
        void mockDisk.set(this.uri, mockDisk.get(this.uri) + Buffer.from(piece).toString());
      return new WritableStream({ write });
    }
  }
  const Paths = {
    document: { uri: 'file:///documents' },
    cache: { uri: 'file:///caches' },
    // `remove` asks this first, and only deletes what exists.
    info: (uri: string) => ({ exists: mockDisk.has(uri), isDirectory: false }),
  };
  return { File, Paths, Directory: class {} };
});

it('does not save the web page of a proxy as a document', async () => {
  const headers = { 'Content-Type': 'text/html; charset=utf-8' };
  jest.mocked(fetch).mockResolvedValueOnce(new Response('<html>Sign in</html>', { headers }) as never);
  await expect(fileStore.fetchFile('https://drive.example/a', () => 'file:///caches/p.pdf')).rejects.toThrow();
  // The type is checked before any file is created, so not even a partial one appears.
  expect(mockDisk.size).toBe(0);
});

it('replaces an existing file only after a complete download', async () => {
  const path = 'file:///caches/a.pdf';
  mockDisk.set(path, 'old');
  // Serves "new " and "file" as two chunks, then lets `end` close the stream or break it.
  const fetchFile = (end: (out: ReadableStreamDefaultController) => void) => {
    const pieces = ['new ', 'file'].map((text) => new TextEncoder().encode(text));
    const pull = (out: ReadableStreamDefaultController) => (pieces.length > 0 ? out.enqueue(pieces.shift()) : end(out));
    jest.mocked(fetch).mockResolvedValueOnce(new Response(new ReadableStream({ pull })) as never);
    return fileStore.fetchFile('https://drive.example/a', () => path);
  };
  await expect(fetchFile((out) => out.error(new Error('Given up')))).rejects.toThrow('Given up');
  // The failure comes after both chunks were written to the temporary file, yet the old content is
  // untouched and the temporary file is gone.
  expect([...mockDisk]).toEqual([[path, 'old']]);
  await fetchFile((out) => out.close());
  expect([...mockDisk]).toEqual([[path, 'new file']]);
});
