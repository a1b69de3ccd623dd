import { hide, preventAutoHideAsync, setOptions } from 'expo-splash-screen';

export const splashScreen = {
  /** Keeps the splash screen visible until `hide` is called. */
  keep: () => {
    preventAutoHideAsync().catch(() => {});
  },
  hide() {
    setOptions({ fade: true });
    hide();
  },
};
