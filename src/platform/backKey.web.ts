let handlers: (() => boolean)[] = [];
let isGuarded = false;

/** One entry above the page's own, so that the browser's Back reaches the app before it leaves. */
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

// Back at the very first page leads nowhere: the next touch brings the guard back.
window.addEventListener('pointerdown', guard, { capture: true });

/** The newest handler is asked first; one that answers true has used the key up. */
export function addBackHandler(handler: () => boolean) {
  handlers.push(handler);
  guard();
  return () => {
    handlers = handlers.filter((other) => other !== handler);
  };
}
