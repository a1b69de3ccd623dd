// Missing or non-numeric parts become NaN, so every comparison with them is false.
const partsOf = (version: string) => {
  const [major = NaN, minor = NaN, patch = NaN] = version.split('.').map(Number);
  return { major, minor, patch };
};

/** Returns true if the announced version has a higher minor or major version. */
export function isForcedUpdate(announcedVersion: string, ownVersion: string) {
  const announced = partsOf(announcedVersion);
  const own = partsOf(ownVersion);
  return own.major <= announced.major && (announced.minor > own.minor || announced.major > own.major);
}

/** Returns true if the announced version is newer within the same major version. */
export function isOptionalUpdate(announcedVersion: string, ownVersion: string) {
  const announced = partsOf(announcedVersion);
  const own = partsOf(ownVersion);
  return (
    own.major === announced.major &&
    (own.minor < announced.minor || (own.minor === announced.minor && own.patch < announced.patch))
  );
}
