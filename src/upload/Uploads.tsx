import { BottomTabBarFloatButton } from './BottomTabBarFloatButton';
import { UploadingComponent } from './UploadingComponent';
import { UploadingContextProvider } from './UploadingContext';

/** All that uploading shows above the screens. */
export const Uploads = () => (
  <UploadingContextProvider>
    <BottomTabBarFloatButton />
    <UploadingComponent />
  </UploadingContextProvider>
);
