import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useObservable } from '@/platform/basics/observableValue';
import { LoadingSyncDocument } from '@/ui/components/Loading';
import { ScaleTouchable } from '@/ui/components/ScaleTouchable';
import { Icon } from '@/ui/icons/Icon';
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
  const { top } = useSafeAreaInsets();
  const isStoring = useObservable(pages.isStoring);
  const isCollaboratorStoring = useObservable(isCollaboratorSyncing);
  useEffect(() => {
    if (!isCollaboratorStoring) return;
    const timer = setTimeout(() => isCollaboratorSyncing.set(false), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isCollaboratorStoring, isCollaboratorSyncing]);
  if (!isStoring && !isCollaboratorStoring) return null;
  return (
    <>
      <LoadingSyncDocument message={isCollaboratorStoring ? collaboratorText : ownText} />
      <ScaleTouchable onPress={onLeave} accessibilityLabel="Back" style={[styles.back, { top }]}>
        <Icon name="basic-chevron-left" color={Colors.WHITE} />
      </ScaleTouchable>
    </>
  );
}

export const savingOverlay: CreateViewerFeature = (session) => ({
  overlay: <SavingOverlay pages={session.pages} onLeave={() => void confirmLeaving(session)} />,
});

const styles = StyleSheet.create({
  // Above the overlay, in the position of the viewer's own back button.
  back: { position: 'absolute', left: 0, padding: 12, zIndex: 1000 },
});
