/*
 * Covers the viewer with a loading message while `session.isCollaboratorSyncing` is true, and
 * resets that flag itself if nothing else does so in time.
 */
import { useEffect } from 'react';
import { useObservable } from '@/platform/observableValue';
import { LoadingSyncDocument } from '@/ui/components/Loading';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

const text =
  'Several updates have been made to this file by your collaborators. We’re syncing data to get your file updated  while keeping the changes you’ve made so far.';

/** Whoever is still storing by then has most likely vanished. */
const MAX_WAIT_MS = 5 * 60_000;

function CollaboratorSavingOverlay({ session }: { session: ViewerSession }) {
  const { isCollaboratorSyncing } = session;
  const isShown = useObservable(isCollaboratorSyncing);
  // The wait of 300,000 ms starts when the flag turns true. The cleanup cancels it when the flag
  // turns false or the overlay unmounts, so an old timer can't cut a later wait short. The timer
  // changes the session's shared flag, not just this overlay.
  useEffect(() => {
    if (!isShown) return;
    const timer = setTimeout(() => isCollaboratorSyncing.set(false), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isShown, isCollaboratorSyncing]);
  return isShown && <LoadingSyncDocument message={text} />;
}

/** Nobody changes a file that a colleague is storing. */
export const collaboratorSavingOverlay: CreateViewerFeature = () => ({ Overlay: CollaboratorSavingOverlay });
