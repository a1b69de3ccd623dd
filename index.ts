import { registerRootComponent } from 'expo';
import { authBrowser } from '@/platform/authBrowser';

// The sign-in page's way back opens this bundle in a popup, which must not become a second app.
if (!authBrowser.finishReturn()) {
  const { App }: typeof import('@/shell/App') = require('@/shell/App');
  registerRootComponent(App);
}
