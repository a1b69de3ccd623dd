const ask = (event: BeforeUnloadEvent) => event.preventDefault();

/** The browser asks before the page is reloaded or closed, until what is returned is called. */
export function warnBeforeUnload() {
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}
