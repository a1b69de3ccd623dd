const secretNames =
  /token|password|credential|^code$|^x-?mb$|secret|authorization|cookie|signedurl|encode(d?uploaddata|signature)/i;

/** Returns a copy for the log: without secrets, with files as name and size, and with long texts truncated. */
export function maskSecrets(value: unknown, name = ''): unknown {
  if (typeof value === 'string') {
    if (secretNames.test(name) && value !== '') return '***';
    // Copied through a Buffer, because a mere slice would keep the whole string in memory.
    return value.length > 20_000 ? `${Buffer.from(value.slice(0, 20_000)).toString()}…` : value;
  }
  if (value instanceof Blob) {
    return { file: value instanceof File ? value.name : '', type: value.type, size: value.size };
  }
  if (Array.isArray(value)) return value.map((item) => maskSecrets(item, name));
  if (value && typeof value === 'object') {
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, maskSecrets(item, key)]));
  }
  return value;
}
