export interface FormFile {
  uri: string;
  name: string;
  type: string;
}

export interface StoredFile {
  uri: string;
  name: string;
  size: number;
  /** Milliseconds since the epoch. */
  modifiedAt: number;
}

export interface TransferOptions {
  headers?: Record<string, string>;
  method?: 'POST' | 'PUT' | 'PATCH';
  signal?: AbortSignal;
  onProgress?: (sent: number, total: number) => void;
}

interface TransferResponse {
  status: number;
  body: string;
}

export interface FetchedFile {
  status: number;
  mimeType: string;
  filePath: string;
  /** Of the file; 0 when there is none. */
  size: number;
}

/** The app's own files. Addresses look alike everywhere: "file://…", the two folders ending in "/". */
export interface FileStore {
  documentDirectory: string;
  cacheDirectory: string;
  exists(uri: string): Promise<boolean>;
  size(uri: string): Promise<number>;
  /** The files lying directly or deeper in a folder. */
  list(directory: string): Promise<StoredFile[]>;
  /** Makes missing folders and replaces what lies there; a text is written as UTF-8. */
  write(uri: string, content: Uint8Array | Blob | string): Promise<void>;
  readBytes(uri: string): Promise<Uint8Array<ArrayBuffer>>;
  /** Those that there are between the two places. */
  readPart(uri: string, start: number, end: number): Promise<Uint8Array>;
  /** What stands for the file's bytes in a message to a page. */
  readForPage(uri: string, signal?: AbortSignal): Promise<ArrayBuffer>;
  readText(uri: string): Promise<string>;
  readBase64(uri: string): Promise<string>;
  /** `from` may also be a "blob:", "data:", "content://" or web address. */
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** A file or a folder with all it holds; silent when there is none. */
  remove(uri: string): Promise<void>;
  /** What a multipart form takes as this file. */
  toFormPart(file: FormFile): Promise<Blob>;
  /** An address that a picture control can show. */
  imageAddress(uri: string): Promise<string>;
  /** Rejects unless the answer is a good one, so that an error page is never kept as a document. */
  download(address: string, uri: string, options?: TransferOptions): Promise<void>;
  /** Keeps a good answer as a file. Any other one is told by its status, and leaves nothing behind. */
  fetchFile(
    address: string,
    /** Where it shall lie, once it has said what it is. */
    pathFor: (mimeType: string) => string,
    options?: TransferOptions,
  ): Promise<FetchedFile>;
  /** Sends the bare file as the request's body. */
  putFile(
    address: string,
    uri: string,
    headers?: Record<string, string>,
    options?: TransferOptions,
  ): Promise<TransferResponse>;
}
