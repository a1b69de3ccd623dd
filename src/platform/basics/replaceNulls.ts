/**
 * Replaces all nulls in freshly parsed JSON by undefined, in place. Servers send null for what is empty, while our
 * types and default values only know undefined. The keys stay, so that a new record laid over an old one clears its
 * fields.
 */
export function replaceNulls<Data>(data: Data): Data {
  if (data === null) return undefined as Data;
  if (typeof data === 'object') {
    const fields = data as Record<string, unknown>;
    for (const name of Object.keys(fields)) fields[name] = replaceNulls(fields[name]);
  }
  return data;
}
