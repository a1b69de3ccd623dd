import { type ReactNode, type RefObject, useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { getState } from '@/services/storeAccess';
import { isOpenInViewer } from '@/state/document/documentSelectors';
import { Modal } from '@/ui/components/Modal';
import { showCopyDialog } from '@/ui/dialogs/showCopyDialog';
import { Colors } from '@/ui/theme/colors';
import { Shadows } from '@/ui/theme/shadows';
import { useCheckIsWindowTablet } from '@/ui/useCheckIsWindowTablet';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { plainComment } from '@/xfdf/plainComment';
import { replyDrafts } from '../commentDrafts';
import { useSaveOnInterruption } from '../useSaveOnInterruption';
import { AddReplyCommentsCenter } from './AddReplyCommentsCenter';
import { PageListCenter } from './PageListCenter';
import { HeaderCommentsCenter, HeaderCommentsCenterTablet, panelTitle } from './PanelHeader';
import { PanelSheet } from './PanelSheet';
import { ModalCommentMode, type RequestedThread } from './panelModes';
import { ReplyCommentListCenter } from './ReplyCommentListCenter';
import { type ReplyEditorHandle, saveReplyDraft } from './replyEditorHandle';
import { canResumeDraft, useThreadsPanel } from './useThreadsPanel';

interface PanelProps {
  requested: RequestedThread;
  /** Set while the user writes a reply. */
  written: RefObject<ReplyEditorHandle | null>;
  close: () => void;
}

function PhonePanel({ requested, written, close }: PanelProps) {
  const panel = useThreadsPanel(requested, written);
  const { mode, position, selected, threads } = panel;
  const { selectAnnotation } = useContext(ViewerContext);

  const step = (distance: 1 | -1) => {
    const next = threads[position + distance - 1];
    if (!next) return;
    if (next.pageNumber !== undefined) void selectAnnotation(next.annotationId, next.pageNumber);
    panel.open(next.annotationId);
  };

  return (
    <PanelSheet
      mode={mode}
      header={(handle) => <HeaderCommentsCenter panel={panel} handle={handle} onStep={step} />}
      onRelease={() => panel.changeMode(ModalCommentMode.Normal)}
      onClose={close}
    >
      {mode === ModalCommentMode.PageList ? (
        <PageListCenter panel={panel} close={close} />
      ) : (
        <>
          <View style={styles.thread}>
            <ReplyCommentListCenter thread={selected} panel={panel} scrolls close={close} />
          </View>
          <AddReplyCommentsCenter panel={panel} />
        </>
      )}
    </PanelSheet>
  );
}

/** Fits a name with its date and buttons. A phone in landscape is as wide as a tablet, but much lower. */
const MIN_PANEL_WIDTH = 320;

/** Half of the window's shorter side, minus the margins of two columns. */
function panelWidth({ width, height }: { width: number; height: number }) {
  const shortSide = Math.min(width, height);
  return Math.max((shortSide - 3 * (shortSide <= 744 ? 16 : 32)) / 2, MIN_PANEL_WIDTH);
}

/** Opens at the right edge below the toolbar, so that the document's tools stay visible. */
function SidePanel({ children }: { children: ReactNode }) {
  const { getTopToolbarBottomY } = useContext(ViewerContext);
  const window = useWindowDimensions();
  const [top, setTop] = useState<number>();
  useEffect(() => {
    void getTopToolbarBottomY().then(setTop);
  }, [getTopToolbarBottomY]);
  return (
    top !== undefined && <View style={[styles.side, { width: panelWidth(window), marginTop: top }]}>{children}</View>
  );
}

function TabletPanel({ requested, written, close }: PanelProps) {
  const panel = useThreadsPanel(requested, written);
  return (
    <SidePanel>
      <HeaderCommentsCenterTablet title={panelTitle(panel)} close={close} />
      <PageListCenter panel={panel} close={close} />
    </SidePanel>
  );
}

/** Lets the user copy unsent replies whose thread another user has deleted. */
function offerOrphanedReplies(documentId: string) {
  // The user has left the document, so its threads are no longer loaded.
  if (!isOpenInViewer(getState(), documentId)) return;
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const threads = createAnnotationMap(commentsObject, normalAnnotationsObject);
  const orphaned = replyDrafts.all(documentId).filter((reply) => !canResumeDraft(reply, threads[reply.annotationId]));
  for (const reply of orphaned) replyDrafts.discard(documentId, reply);
  if (orphaned.length > 0) showCopyDialog(orphaned.map(({ text }) => plainComment(text)).join('\n\n'));
}

/** Shows the document's comment threads, or the notes on its other annotations, while `requested` is set. */
export function ModalCommentsCenter({ requested, close }: { requested?: RequestedThread; close: () => void }) {
  const viewer = useContext(ViewerContext);
  const isTabletWindow = useCheckIsWindowTablet();
  // Keeps the content visible during the closing animation.
  const [latest, setLatest] = useState(requested);
  if (requested && requested !== latest) setLatest(requested);

  const written = useRef<ReplyEditorHandle>(null);
  const { _id: documentId = '' } = viewer.document;
  useSaveOnInterruption({
    keep: () => {
      if (requested) written.current?.keep(true);
    },
    flush: () => written.current?.flush(),
    close,
  });
  const isOpen = !!requested;
  useEffect(() => {
    if (isOpen) offerOrphanedReplies(documentId);
  }, [isOpen, documentId]);
  const leave = async () => {
    await saveReplyDraft(written);
    close();
    offerOrphanedReplies(documentId);
  };

  const Panel = isTabletWindow ? TabletPanel : PhonePanel;
  const side = isTabletWindow ? 'Right' : 'Up';
  return (
    <Modal
      isVisible={!!requested}
      fullscreen
      animationIn={side === 'Up' ? 'slideInUp' : 'slideInRight'}
      animationOut={side === 'Up' ? 'slideOutDown' : 'slideOutRight'}
      backdropOpacity={isTabletWindow ? 0 : 0.3}
      onBackdropPress={leave}
      onBackButtonPress={leave}
      style={isTabletWindow ? styles.right : styles.bottom}
      accessibilityLabel={latest?.content ? 'Notes' : 'Comments'}
    >
      {latest && (
        // The modal is rendered in a portal above all screens, outside their contexts.
        <ViewerContext.Provider value={viewer}>
          <Panel requested={latest} written={written} close={leave} />
        </ViewerContext.Provider>
      )}
    </Modal>
  );
}

const styles = StyleSheet.create({
  bottom: { justifyContent: 'flex-end' },
  right: { alignItems: 'flex-end' },
  // Shows the author and the first line of a comment, even above the reply editor and the keyboard of a small phone.
  thread: { flexGrow: 1, flexShrink: 1, flexBasis: 100 },
  side: { flex: 1, backgroundColor: Colors.WHITE, ...Shadows.blueLightShadow },
});
