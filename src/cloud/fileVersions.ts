/** As HTTP says that a file isn't the one that was meant. */
export const NEWER_VERSION = '412';

/** Fails when somebody else has stored another content. */
export function checkVersion(held: string, known: string[]) {
  if (!known.includes(held)) throw Object.assign(new Error('The drive has a newer version'), { code: NEWER_VERSION });
}
