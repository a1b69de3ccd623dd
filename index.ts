import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { authBrowser } from '@/platform/signIn/authBrowser';

// After sign-in, the provider redirects a popup to this bundle. Don't start a second app there.
if (!authBrowser.finishReturn()) {
  const { App }: typeof import('@/shell/App') = require('@/shell/App');
  AppRegistry.registerComponent('RoruvOzaMobile', () => App);
  // Also register the app under the name that the generated native projects use.
  registerRootComponent(App);
}
