/** The last part of a file's address, as people read it. */
export function fileNameOf(address: string) {
  const name = address.slice(address.lastIndexOf('/') + 1);
  try {
    return decodeURIComponent(name);
  } catch {
    // Written unencoded, with a percent sign of its own.
    return name;
  }
}
