/** Adds what looks like a digital signature of all bytes before it. */
export function signFile(bytes: Uint8Array): Buffer {
  const covered = Buffer.concat([bytes, Buffer.from('\n%')]);
  const signature = '<00>';
  const end = covered.length + signature.length;
  return Buffer.concat([covered, Buffer.from(`${signature}/ByteRange[0 ${covered.length} ${end} 0]\n`)]);
}
