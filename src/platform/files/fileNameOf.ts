/** The file name at the end of a URL, decoded. */
export function fileNameOf(url: string) {
  const name = url.slice(url.lastIndexOf('/') + 1);
  try {
    return decodeURIComponent(name);
  } catch {
    // The name isn't URL-encoded and contains a percent sign.
    return name;
  }
}
