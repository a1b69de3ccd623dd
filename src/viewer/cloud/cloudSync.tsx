import { useEffect } from 'react';
import { DocService } from '@/state/document/documentEnums';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { CreateViewerFeature } from '../viewerFeature';
import type { ViewerMenuEntry } from '../viewerMenuEntry';
import { AutoSync, toggleAutoSync } from './autoSync';
import { canAutoSync, canSync } from './cloudRules';
import { ModalAutoSync } from './ModalAutoSync';
import { Syncing, writeBack } from './writeBack';

export const cloudSync: CreateViewerFeature = (session) => {
  const autoSync = new AutoSync(session);
  session.driveCopy = {
    isBehind: () => autoSync.isBehind,
    async finishSync() {
      session.dialog.set(Syncing);
      const isDone = await autoSync.finish();
      session.dialog.set(undefined);
      return isDone;
    },
  };
  return {
    Overlay() {
      useEffect(autoSync.start, []);
      return <ModalAutoSync />;
    },
  };
};

export const syncEntry: ViewerMenuEntry = ({ session, document }) => {
  if (!canSync(document)) return undefined;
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
    onPress: isAutomatic ? toggle : () => void writeBack(session),
  };
};
