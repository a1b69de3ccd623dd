const starts: [RegExp, string][] = [
  [/^application\/pdf$/, '%PDF'],
  [/^image\/png$/, '\x89PNG'],
  [/^image\/jpe?g$/, '\xff\xd8\xff'],
  [/officedocument/, 'PK'],
];

/** Whether the content begins as files of this type do; types that nobody here knows pass. */
export function isOfType(bytes: Uint8Array, mimeType: string): boolean {
  const expected = starts.find(([type]) => type.test(mimeType))?.[1];
  return !expected || Buffer.from(bytes.subarray(0, 1024)).toString('latin1').includes(expected);
}
