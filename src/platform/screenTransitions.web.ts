const KEY = 'tavix:transitions';

/** Browser tests open the app with ?transitions=off, kept for the tab, and needn't wait for movement. */
function readTransitions() {
  const asked = new URLSearchParams(window.location.search).get('transitions');
  if (asked) window.sessionStorage.setItem(KEY, asked);
  return window.sessionStorage.getItem(KEY) !== 'off';
}

export const hasTransitions: boolean = readTransitions();
