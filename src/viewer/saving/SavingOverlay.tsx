/*
 * Covers the viewer with a loading message and a back button while either of two flags in
 * SharedPages is set: isStoring for a save from here, isCollaboratorSyncing for one by another
 * user. The component subscribes to both and disappears once both are false.
 */
import { useEffect } from 'react';
import { useObservable } from '@/platform/basics/observableValue';
import { LoadingSyncDocument } from '@/ui/components/Loading';
import { OverlayBackButton } from '@/ui/components/OverlayBackButton';
import { Colors } from '@/ui/theme/colors';
import { confirmLeaving } from '../leaveViewer';
import type { SharedPages } from '../session/SharedPages';
import type { CreateViewerFeature } from '../session/viewerFeature';

const ownText = 'Syncing data to get your file updated.\n This may take a few minutes.';
const collaboratorText =
  'Several updates have been made to this file by your collaborators. We’re syncing data to get your file updated  while keeping the changes you’ve made so far.';

/** After this time, the other user has probably lost their connection. */
const MAX_WAIT_MS = 5 * 60_000;

/** Blocks changes while the file is being saved. The user can leave, and saving continues. */
function SavingOverlay({ pages, onLeave }: { pages: SharedPages; onLeave: () => void }) {
  const { isCollaboratorSyncing } = pages;
  const isStoring = useObservable(pages.isStoring);
  const isCollaboratorStoring = useObservable(isCollaboratorSyncing);
  useEffect(() => {
    if (!isCollaboratorStoring) return;
    // Sets the shared flag back instead of only hiding the overlay, so everything else that reads
    // it is released too. If the flag changes earlier, the cleanup stops the timer, and the next
    // sync gets the full five minutes.
    const timer = setTimeout(() => isCollaboratorSyncing.set(false), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isCollaboratorStoring, isCollaboratorSyncing]);
  // Must stay below the hooks, which React needs in the same order on every render.
  if (!isStoring && !isCollaboratorStoring) return null;
  return (
    <>
      <LoadingSyncDocument message={isCollaboratorStoring ? collaboratorText : ownText} />
      <OverlayBackButton color={Colors.WHITE} onPress={onLeave} />
    </>
  );
}

export const savingOverlay: CreateViewerFeature = (session) => ({
  overlay: <SavingOverlay pages={session.pages} onLeave={() => void confirmLeaving(session)} />,
});
