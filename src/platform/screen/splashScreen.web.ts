import { hasTransitions } from './screenTransitions';

/** The splash screen is part of the HTML page, so it is visible before any script runs. */
export const splashScreen = {
  keep: () => {},
  hide() {
    const splash = document.getElementById('splash');
    if (!splash) return;
    splash.addEventListener('transitionend', () => splash.remove());
    splash.style.pointerEvents = 'none';
    if (hasTransitions) splash.style.opacity = '0';
    else splash.remove();
  },
};
