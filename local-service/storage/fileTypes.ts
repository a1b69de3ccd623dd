const starts: [RegExp, string][] = [
  [/^application\/pdf$/, '%PDF'],
  [/^image\/png$/, '\x89PNG'],
  [/^image\/jpe?g$/, '\xff\xd8\xff'],
  [/officedocument/, 'PK'],
];

/** Checks the file's magic number. Unknown types are accepted. */
export function isOfType(bytes: Uint8Array, mimeType: string): boolean {
  const expected = starts.find(([type]) => type.test(mimeType))?.[1];
  return !expected || Buffer.from(bytes.subarray(0, 1024)).toString('latin1').includes(expected);
}
