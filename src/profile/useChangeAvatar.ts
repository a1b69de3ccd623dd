import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fileStore } from '@/platform/files/fileStore';
import { resizeImage } from '@/platform/files/imageResizer';
import { findImageType } from '@/platform/files/imageType';
import { pickMedia } from '@/platform/files/mediaPicker';
import { AlertService } from '@/services/dialogs/alertService';
import { fullImageExtensions } from '@/services/texts/fileNames';
import { uploadAvatarToServer } from '@/state/profile/profileSlice';
import { useAppDispatch } from '@/state/storeHooks';

const MAX_AVATAR_BYTES = 2 * 1024 * 1024;
const BOX = { maxWidth: 800, maxHeight: 800, quality: 50 };

/** Lets the user choose an avatar. `bigImage` is true if the last one was too large. */
export function useChangeAvatar() {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const [bigImage, setBigImage] = useState(false);

  const showInvalidImage = () =>
    AlertService.show({ title: t('common.error'), content: t('common.warningInvalidImage') });

  const openPicker = async () => {
    try {
      const picked = await pickMedia({ withVideos: false });
      if (!picked) return;
      const { uri, name } = picked;
      // Check the format before resizing, because the resized image always has a valid one.
      const type = findImageType(await fileStore.readBytes(uri));
      if (!type) {
        showInvalidImage();
        return;
      }
      // The server doesn't accept HEIC, which phone cameras use.
      const mime = fullImageExtensions.includes(type) ? type : 'image/jpeg';
      const format = mime === 'image/png' ? 'png' : 'jpeg';
      const { uri: path, size } = await resizeImage({ uri, format, ...BOX });
      setBigImage(size > MAX_AVATAR_BYTES);
      if (size > MAX_AVATAR_BYTES) return;
      const filename = name || path.slice(path.lastIndexOf('/') + 1);
      dispatch(uploadAvatarToServer({ image: { filename, path, size, mime } }));
    } catch {
      showInvalidImage();
    }
  };

  return { bigImage, openPicker };
}
