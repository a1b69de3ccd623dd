/** The parts of the engine travel inside the page as packed text. */
export async function unpack(text: string): Promise<ArrayBuffer> {
  const response = await fetch(`data:application/octet-stream;base64,${text}`);
  return new Response(response.body?.pipeThrough(new DecompressionStream('gzip'))).arrayBuffer();
}
