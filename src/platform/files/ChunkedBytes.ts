/** Stands for an `ArrayBuffer` in a message to a web view. Its bytes are only read, as base64, when they are sent. */
export class ChunkedBytes {
  constructor(
    readonly size: number,
    readonly read: (start: number, length: number) => Promise<string>,
  ) {}
}

/** A file's content in a message to a web page. */
export type PageContent = ArrayBuffer | ChunkedBytes;
