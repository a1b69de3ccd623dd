/*
 * Turns the entries of the upload context into the sheet's visibility, using one timer for showing
 * and one for clearing.
 */
import { useContext, useEffect, useState } from 'react';
import { Portal } from '@/ui/dialogs/PortalHost';
import { UploadingContext } from './UploadingContext';
import { UploadingSheet } from './UploadingSheet';

const SHOW_DELAY_MS = 100;
const DONE_DELAY_MS = 1000;

/** Sheet of the upload queue. Visible from the first file until all are done, or until the user closes it. */
export function UploadingComponent() {
  const uploading = useContext(UploadingContext);
  const { entries, clearAllStack } = uploading;
  const [isShown, setIsShown] = useState(false);
  const hasEntries = entries.length > 0;
  const isAllDone = hasEntries && entries.every(({ state }) => state === 'succeeded');

  useEffect(() => {
    // Without entries the sheet is already hidden by the check before the JSX. Resetting the flag
    // makes the next batch wait the 100 ms again.
    const timer = setTimeout(() => setIsShown(hasEntries), hasEntries ? SHOW_DELAY_MS : 0);
    return () => clearTimeout(timer);
  }, [hasEntries]);

  useEffect(() => {
    // One failed entry keeps this false, so the sheet stays open. A file added during the final
    // second also cancels the clearing.
    if (!isAllDone) return;
    const timer = setTimeout(clearAllStack, DONE_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isAllDone, clearAllStack]);

  if (!isShown || !hasEntries) return null;
  return (
    <Portal isBackground>
      <UploadingContext.Provider value={uploading}>
        <UploadingSheet count={entries.length} isAllDone={isAllDone} />
      </UploadingContext.Provider>
    </Portal>
  );
}
