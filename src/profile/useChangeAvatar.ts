import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fileStore } from '@/platform/fileStore';
import { resizeImage } from '@/platform/imageResizer';
import { pickMedia } from '@/platform/mediaPicker';
import { findPictureType } from '@/platform/pictureType';
import { AlertService } from '@/services/dialogs/alertService';
import { fullImageExtensions } from '@/services/fileNames';
import { uploadAvatarToServer } from '@/state/profile/profileSlice';
import { useAppDispatch } from '@/state/storeHooks';

const LARGEST = 2 * 1024 * 1024;
const BOX = { maxWidth: 800, maxHeight: 800, quality: 50 };

/** Lets the person choose a picture of themselves, and says when one is too large. */
export function useChangeAvatar() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const [bigImage, setBigImage] = useState(false);

  const tellInvalid = () => AlertService.show({ title: t('common.error'), content: t('common.warningInvalidImage') });

  const openPicker = async () => {
    try {
      const picked = await pickMedia({ withVideos: false });
      if (!picked) return;
      const { uri, name } = picked;
      // Scaled first, a picture of any format would pass.
      const type = findPictureType(await fileStore.readBytes(uri));
      if (!type) {
        tellInvalid();
        return;
      }
      // The service takes no HEIC, as phones' cameras write it.
      const mime = fullImageExtensions.includes(type) ? type : 'image/jpeg';
      const format = mime === 'image/png' ? 'png' : 'jpeg';
      const { uri: path, size } = await resizeImage({ uri, format, ...BOX });
      setBigImage(size > LARGEST);
      if (size > LARGEST) return;
      const filename = name || path.slice(path.lastIndexOf('/') + 1);
      dispatch(uploadAvatarToServer({ image: { filename, path, size, mime } }));
    } catch {
      tellInvalid();
    }
  };

  return { bigImage, openPicker };
}
