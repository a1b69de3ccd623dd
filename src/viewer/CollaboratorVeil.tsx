/*
 * Shows the loading message, in its modal wrapper, for as long as `session.isCollaboratorSyncing`
 * is true. It has no time limit of its own: whoever sets the flag must also clear it, or the
 * message stays.
 */
import { LoadingSyncDocument } from '@/ui/components/Loading';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { useWatched } from './watchedValue';

const text =
  'Several updates have been made to this file by your collaborators. We’re syncing data to get your file updated  while keeping the changes you’ve made so far.';

function CollaboratorVeil({ session }: { session: ViewerSession }) {
  return useWatched(session.isCollaboratorSyncing) && <LoadingSyncDocument useModalWrapper message={text} />;
}

/** Nobody changes a file that a colleague is storing. */
export const collaboratorVeil: CreateViewerFeature = () => ({ Layer: CollaboratorVeil });
