import { UploadingComponent } from '@/upload/UploadingComponent';
import { UploadingContextProvider } from '@/upload/UploadingContext';
import { BottomTabBarFloatButton } from './BottomTabBarFloatButton';

/** All that uploading shows above the screens. */
export const Uploads = () => (
  <UploadingContextProvider>
    <BottomTabBarFloatButton />
    <UploadingComponent />
  </UploadingContextProvider>
);
