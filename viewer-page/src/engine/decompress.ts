export const gunzip = (packed?: ReadableStream<Uint8Array<ArrayBuffer>> | null): Promise<ArrayBuffer> =>
  new Response(packed?.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();

/** PDFium and pdf-lib are embedded in the viewer's HTML as compressed Base64. */
export const decompressBase64 = async (text: string): Promise<ArrayBuffer> =>
  gunzip((await fetch(`data:application/octet-stream;base64,${text}`)).body);
