import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { authBrowser } from '@/platform/authBrowser';

// The sign-in page's way back opens this bundle in a popup, which must not become a second app.
if (!authBrowser.finishReturn()) {
  const { App }: typeof import('@/shell/App') = require('@/shell/App');
  AppRegistry.registerComponent('RoruvOzaMobile', () => App);
  // Also under the name that the generated native projects start.
  registerRootComponent(App);
}
