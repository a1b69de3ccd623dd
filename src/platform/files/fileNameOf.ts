/** The file name at the end of a URL, decoded. */
export function fileNameOf(address: string) {
  const name = address.slice(address.lastIndexOf('/') + 1);
  try {
    return decodeURIComponent(name);
  } catch {
    // The name isn't URL-encoded and contains a percent sign.
    return name;
  }
}
