export const gunzip = (packed?: ReadableStream<Uint8Array<ArrayBuffer>> | null): Promise<ArrayBuffer> =>
  new Response(packed?.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();

/** The parts of the engine travel inside the page as packed text. */
export const decompressBase64 = async (text: string): Promise<ArrayBuffer> =>
  gunzip((await fetch(`data:application/octet-stream;base64,${text}`)).body);
