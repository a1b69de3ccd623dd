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
  /** File size in bytes; 0 if no file was saved. */
  size: number;
}

/** The app's own files. On all platforms, URIs start with "file://", and the two directories end with "/". */
export interface FileStore {
  documentDirectory: string;
  cacheDirectory: string;
  exists(uri: string): Promise<boolean>;
  size(uri: string): Promise<number>;
  /** Lists all files in the folder and its subfolders. */
  list(directory: string): Promise<StoredFile[]>;
  /** Creates missing folders and overwrites an existing file. Strings are written as UTF-8. */
  write(uri: string, content: Uint8Array | Blob | string): Promise<void>;
  readBytes(uri: string, signal?: AbortSignal): Promise<Uint8Array<ArrayBuffer>>;
  /** Returns the bytes from `start` up to `end`, or fewer if the file ends before. */
  readPart(uri: string, start: number, end: number): Promise<Uint8Array>;
  readText(uri: string): Promise<string>;
  readBase64(uri: string, part?: { start: number; length: number }): Promise<string>;
  /** `from` may also be a "blob:", "data:", "content://" or web URL. */
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** Removes a file, or a folder with its content. Does nothing if it doesn't exist. */
  remove(uri: string): Promise<void>;
  toFormPart(file: FormFile): Promise<Blob>;
  /** Returns a URI that an image view can show. */
  imageUri(uri: string): Promise<string>;
  /** Rejects unless the response status is 2xx, so that an error page is never saved as a document. */
  download(url: string, uri: string, options?: TransferOptions): Promise<void>;
  /** Saves the response body if the status is 2xx. Otherwise it saves nothing and returns the status. */
  fetchFile(
    url: string,
    /** Returns the path to save to, once the response's type is known. */
    pathFor: (mimeType: string) => string,
    options?: TransferOptions,
  ): Promise<FetchedFile>;
  /** Sends the file as the request body, without a form. */
  putFile(
    url: string,
    uri: string,
    headers?: Record<string, string>,
    options?: TransferOptions,
  ): Promise<TransferResponse>;
}
