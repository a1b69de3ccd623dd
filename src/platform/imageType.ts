const beginnings: [string, RegExp][] = [
  ['image/png', /^\x89PNG/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/heic', /^.{4}ftyp(heic|heix|mif1)/s],
];

/** The MIME type of a picture as cameras and screens make them. What a name or a system says of it may be wrong. */
export function findImageType(file: Uint8Array) {
  const beginning = String.fromCharCode(...file.subarray(0, 16));
  return beginnings.find(([, pattern]) => pattern.test(beginning))?.[0];
}
