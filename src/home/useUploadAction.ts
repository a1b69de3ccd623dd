/*
 * Connects the upload menu with the three sources of documents. It opens the container that fits
 * the device, closes it after a choice and starts the chosen source. Device files are picked and
 * queued here, while the cloud sources have their own start functions.
 */
import { useRef } from 'react';
import { openGoogleDrive, startDropboxImport } from '@/cloud/startImport';
import { isTablet } from '@/platform/platformInfo';
import { prepareEngine } from '@/platform/webViews/pdfEngine';
import { AlertService } from '@/services/dialogs/alertService';
import { isImage } from '@/services/texts/fileNames';
import type { BottomSheetHandle } from '@/ui/components/BottomSheet';
import { ImageAssets } from '@/ui/images/imageAssets';
import { pickFilesFromLocal } from '@/upload/pickFilesFromLocal';
import { UploadComponentRef } from '@/upload/uploadComponentRef';
import { decideNotifyMembers, readUploadDestination } from '@/upload/uploadDestination';
import type { UploadStackItem } from '@/upload/uploadStackItem';

async function uploadFromDevice() {
  try {
    // Read before the picker opens, so the files go to the place where the user started, even if
    // the state changes in the meantime.
    const destination = readUploadDestination();
    // Not awaited, so the engine gets ready while the user is still picking.
    void prepareEngine();
    const picked = await pickFilesFromLocal();
    // Picking nothing ends quietly, before the question about notifying members.
    if (!picked.length) return;
    // Asked once; the answer applies to all picked files.
    const isNotify = await decideNotifyMembers(destination);
    UploadComponentRef.current?.addFilesToStack(
      picked.map((file): UploadStackItem => {
        const { name, uri, fileCopyUri, type } = file;
        // An image serves as its own thumbnail. Other files have none.
        const thumbnail = isImage(type) ? { name, uri, fileCopyUri, type } : undefined;
        return { ...file, ...destination, isNotify, thumbnail };
      }),
    );
  } catch {
    AlertService.show({
      image: ImageAssets.TOAST_ERROR,
      title: 'Can not upload file',
      content: 'Failed to upload the file. Please try again!',
    });
  }
}

/**
 * The keys are the names that the menu passes, so a new source needs an entry here first.
 */
const sources = { Local: uploadFromDevice, Google: openGoogleDrive, Dropbox: startDropboxImport };

/** Opens the upload menu, and then the selected source. */
export function useUploadAction(setShowPopover: (isShown: boolean) => void) {
  const menuSheetRef = useRef<BottomSheetHandle>(null);

  return {
    menuSheetRef,
    open: () => (isTablet() ? setShowPopover(true) : menuSheetRef.current?.open()),
    openModalPickFile(source: keyof typeof sources) {
      // On phones the source is handed to the sheet's close() instead of being called here. On
      // tablets the popover is hidden by state, and the source is started directly.
      if (!isTablet()) return menuSheetRef.current?.close(sources[source]);
      setShowPopover(false);
      void sources[source]();
    },
  };
}
