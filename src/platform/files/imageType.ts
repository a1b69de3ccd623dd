const beginnings: [string, RegExp][] = [
  ['image/png', /^\x89PNG/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/heic', /^.{4}ftyp(heic|heix|mif1)/s],
];

/** Detects an image's MIME type from its first bytes, since file names and the system may report a wrong one. */
export function findImageType(file: Uint8Array) {
  const beginning = String.fromCharCode(...file.subarray(0, 16));
  return beginnings.find(([, pattern]) => pattern.test(beginning))?.[0];
}
