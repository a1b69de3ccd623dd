import { UploadingComponent } from '@/upload/UploadingComponent';
import { UploadingContextProvider } from '@/upload/UploadingContext';
import { BottomTabBarFloatButton } from './BottomTabBarFloatButton';

/** Upload button and progress, shown on top of all screens. */
export const Uploads = () => (
  <UploadingContextProvider>
    <BottomTabBarFloatButton />
    <UploadingComponent />
  </UploadingContextProvider>
);
