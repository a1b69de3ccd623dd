const secretNames =
  /token|password|credential|^code$|^x-?mb$|secret|authorization|cookie|signedurl|encode(d?uploaddata|signature)/i;

/** A copy for the log: secrets blanked, files as their name and size, texts cut where they get long. */
export function maskSecrets(value: unknown, name = ''): unknown {
  if (typeof value === 'string') {
    if (secretNames.test(name) && value !== '') return '***';
    // Copied letter by letter: a mere piece of a text would keep all of it in memory.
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
