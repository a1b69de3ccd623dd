/** Nobody waits longer to be signed out. */
const LONGEST_WAIT_MS = 500;

type Ending = () => unknown;

const endings = new Set<Ending>();

/** Runs while everything is still the person's own; returns what takes it back. */
export function beforeSignOut(ending: Ending) {
  endings.add(ending);
  return () => {
    endings.delete(ending);
  };
}

export async function endOpenWork() {
  const ended = Promise.allSettled([...endings].map(async (end) => end()));
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT_MS))]);
}
