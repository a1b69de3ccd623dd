import { hide, preventAutoHideAsync, setOptions } from 'expo-splash-screen';

export const splashScreen = {
  /** Covers the app until it is hidden. */
  keep: () => {
    preventAutoHideAsync().catch(() => {});
  },
  hide() {
    setOptions({ fade: true });
    hide();
  },
};
