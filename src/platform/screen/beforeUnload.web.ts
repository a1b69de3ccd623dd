const ask = (event: BeforeUnloadEvent) => event.preventDefault();

/** Makes the browser ask for confirmation before the page is reloaded or closed. Returns a function that stops it. */
export function warnBeforeUnload() {
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}
