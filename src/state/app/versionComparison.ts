// A part that is missing or no number becomes NaN, with which every comparison is false.
const partsOf = (version: string) => {
  const [major = NaN, minor = NaN, patch = NaN] = version.split('.').map(Number);
  return { major, minor, patch };
};

/** A forced update starts with a new minor version. */
export function isForcedUpdate(announcedVersion: string, ownVersion: string) {
  const announced = partsOf(announcedVersion);
  const own = partsOf(ownVersion);
  return own.major <= announced.major && (announced.minor > own.minor || announced.major > own.major);
}

/** Updates are offered within the same major version. */
export function isOptionalUpdate(announcedVersion: string, ownVersion: string) {
  const announced = partsOf(announcedVersion);
  const own = partsOf(ownVersion);
  return (
    own.major === announced.major &&
    (own.minor < announced.minor || (own.minor === announced.minor && own.patch < announced.patch))
  );
}
