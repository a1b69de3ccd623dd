let handlers: (() => boolean)[] = [];
let isGuarded = false;

/** Adds a history entry, so that the browser's Back button reaches the app instead of leaving the page. */
function guard() {
  if (!isGuarded) {
    window.history.pushState({ guard: true }, '');
    isGuarded = true;
  }
}

window.addEventListener('popstate', () => {
  isGuarded = false;
  const isUsed = [...handlers].reverse().some((handler) => handler());
  if (isUsed) {
    guard();
  } else {
    window.history.back();
  }
});

// Without an earlier history entry, `history.back()` doesn't leave the page. The next touch then adds the entry again.
window.addEventListener('pointerdown', guard, { capture: true });

/** The newest handler runs first. It returns true if it has handled the key. */
export function addBackHandler(handler: () => boolean) {
  handlers.push(handler);
  guard();
  return () => {
    handlers = handlers.filter((other) => other !== handler);
  };
}
