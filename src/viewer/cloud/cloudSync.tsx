/*
 * Ties automatic syncing to the viewer's lifetime and to its menu. One sync object serves the
 * session and follows the document while the overlay is mounted. The menu entry flips the switch
 * in the document state, and the overlay reads that value back to wake the sync object. Files that
 * can't sync automatically get a one-time write from the same entry.
 */
import { useEffect } from 'react';
import { DocService } from '@/state/document/documentEnums';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { OpenDialog } from '../session/OpenDialog';
import type { OpenViewer } from '../session/OpenViewer';
import { useViewerDocument } from '../session/useViewerDocument';
import type { CreateViewerFeature } from '../session/viewerFeature';
import type { ViewerMenuEntry } from '../session/viewerMenuEntry';
import { AutoSync, toggleAutoSync } from './autoSync';
import { canAutoSync, canSync } from './cloudRules';
import { ModalAutoSync } from './ModalAutoSync';
import { writeBack } from './writeBack';

function CloudSync({ autoSync, viewer }: { autoSync: AutoSync; viewer: OpenViewer }) {
  const { enableGoogleSync } = useViewerDocument(viewer);
  useEffect(() => autoSync.start(), [autoSync]);
  // Keep this below the effect that starts the sync. React runs them in order, and after a remount
  // `resume` can only send a request once `start` has cleared `isOver`.
  useEffect(() => {
    if (enableGoogleSync) autoSync.resume();
  }, [autoSync, enableGoogleSync]);
  return <ModalAutoSync viewer={viewer} />;
}

export const cloudSync: CreateViewerFeature = (session) => {
  const autoSync = new AutoSync(session.annotations, session.dialog, session.listen);
  session.driveCopy = autoSync;
  return { overlay: <CloudSync autoSync={autoSync} viewer={session.viewer} /> };
};

export const syncEntry =
  (viewer: OpenViewer, dialog: OpenDialog): ViewerMenuEntry =>
  ({ document }) => {
    if (!canSync(document)) return undefined;
    // A Google PDF of 20 MB gets the switch. One of 21 MB, or any Dropbox PDF, gets a plain button
    // that writes once per press.
    const isAutomatic = canAutoSync(document);
    const toggle = () => toggleAutoSync(document);
    return {
      id: 'sync',
      title: isAutomatic ? 'Auto Sync' : 'Sync',
      image: document.service === DocService.GOOGLE ? ImageAssets.LOGO_GOOGLE_DRIVE : ImageAssets.LOGO_DROPBOX,
      line: true,
      canSwitch: isAutomatic,
      switchValue: document.enableGoogleSync,
      onSwitch: toggle,
      onPress: isAutomatic ? toggle : () => void writeBack(viewer, dialog),
    };
  };
