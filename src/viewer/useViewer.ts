import { useMemo, useRef, useState } from 'react';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import type { CreatedComment, ThreadsPanelHandle, ViewerContextValue } from '@/viewer-bridge/ViewerContext';
import { emitAnnotation } from './annotationEmit';
import { onExportXfdfCommand, onFormFieldValueChanged } from './annotationExport';
import { importAnnotationCommand, saveUndoRedoValue } from './annotationImport';
import {
  openCommentInCommentList,
  removeAnnotation,
  selectAnnotation,
  setFlagHiddenForAnnotation,
  toggleResolveComment,
} from './commentThreads';
import { onDocumentError } from './documentError';
import { onDocumentLoaded } from './documentLoaded';
import { getDefaultXfdfInFileIfNecessary } from './fileAnnotations';
import { handlePressDownload, handleSendACopy } from './handOutDocument';
import { leaveViewer } from './leaveViewer';
import { createMergeSchedule } from './mergeSchedule';
import type { ViewerParams } from './opening/openingParams';
import { offerToAskFor } from './permissionRequest';
import { createSignatureTool } from './signatures/signatureTool';
import { createNewStampHandler } from './stamps/newStamp';
import { convertStampsAfterImport, transformXfdfCommandsBeforeImport } from './stamps/storedStamps';
import { handleDataUndoRedoCenter } from './undoRedo';
import { useViewerLife } from './useViewerLife';
import { NO_TOOL, ViewerSession } from './ViewerSession';

let sessionCount = 0;

/** Binds a session to an operation that takes it first. */
const withSession =
  (session: ViewerSession) =>
  <Given extends unknown[], Result>(operation: (session: ViewerSession, ...given: Given) => Result) =>
  (...given: Given) =>
    operation(session, ...given);

function createOperations(session: ViewerSession) {
  const bind = withSession(session);
  const openPanel = async (content: 'comments' | 'annotations') => {
    await getDefaultXfdfInFileIfNecessary(session);
    session.screen.openThread(content, '');
  };

  return {
    onDocumentLoaded: () => onDocumentLoaded(session),
    onDocumentError: (message: string) => void onDocumentError(session, message),
    onExportXfdfCommand: (exported: Parameters<typeof onExportXfdfCommand>[1]) =>
      onExportXfdfCommand(session, exported),
    onFormFieldValueChanged,
    handleDataUndoRedoCenter: bind(handleDataUndoRedoCenter),
    onAddNewStamp: createNewStampHandler(session),
    ...createSignatureTool(session),
    transformXfdfCommandsBeforeImport: bind(transformXfdfCommandsBeforeImport),
    onDidImportAnnotations: () => void convertStampsAfterImport(session),

    onCommentHistoryPressed: () => void openPanel('comments'),
    onNotesHistoryPressed: () => void openPanel('annotations'),
    async openCommentInCommentList(press: Parameters<typeof openCommentInCommentList>[1]) {
      await getDefaultXfdfInFileIfNecessary(session);
      openCommentInCommentList(session, press);
    },
    onToolChanged({ tool }: { tool: string }) {
      if (tool !== NO_TOOL) session.lastTool = tool;
    },
    onDismissLoading({ onDismissLoadingStatus }: { onDismissLoadingStatus: boolean }) {
      dispatch(setLoadingApp(!onDismissLoadingStatus));
    },
    onLeadingNavButtonPressed: leaveViewer,

    handlePressDownload: bind(handlePressDownload),
    handleSendACopy: () => handleSendACopy(session),
    onShowModalRequestPermissionEdit: () => offerToAskFor(DocumentLinkPermission.Edit),
    onShowModalRequestPermissionComment: () => offerToAskFor(DocumentLinkPermission.Comment),
  };
}

/** What the panels inside the viewer may do with it. */
function createLentOperations(
  session: ViewerSession,
): Omit<ViewerContextValue, 'roleOfDocument' | 'suggestions' | 'annotation'> {
  const bind = withSession(session);
  const { viewer } = session;
  return {
    emitAnnotation: (change) => emitAnnotation(change),
    setFlagHiddenForAnnotation: bind(setFlagHiddenForAnnotation),
    removeAnnotation: bind(removeAnnotation),
    importAnnotationCommand: bind(importAnnotationCommand),
    selectAnnotation: bind(selectAnnotation),
    saveUndoRedoValue: bind(saveUndoRedoValue),
    toggleResolveComment: bind(toggleResolveComment),
    exportAnnotations: async (choice) => viewer.current?.exportAnnotations(choice),
    getTopToolbarBottomY: async () => (await viewer.current?.getTopToolbarBottomY()) ?? 0,
    getMoreButtonFrame: async () => (await viewer.current?.getMoreButtonFrame()) ?? { x: 0, y: 0, width: 0, height: 0 },
  };
}

/** The controller of one open document: a session for its whole life, and what the screen shows of it. */
export function useViewer(params: ViewerParams) {
  const [password, setPassword] = useState(params.passwordProps);
  const [isFromSocket, setIsFromSocket] = useState(false);
  const [loadingSyncThirdPartyFile, setLoadingSyncThirdPartyFile] = useState(false);
  const [createdComment, setCreatedComment] = useState<CreatedComment>();
  const [suggestions, setSuggestions] = useState<ViewerSession['mentionable']>([]);
  const commentsCenterRef = useRef<ThreadsPanelHandle>(null);
  const createCommentRef = useRef<{ open(): void; close(): void }>(null);

  const [{ session, mergeSchedule, operations, lent }] = useState(() => {
    sessionCount += 1;
    const schedule = createMergeSchedule();
    const created = new ViewerSession(
      params,
      `viewer-${sessionCount}`,
      {
        setIsFromSocket,
        setLoadingSyncThirdPartyFile,
        setPassword(given) {
          created.password = given;
          setPassword(given);
        },
        askForComment(comment) {
          setCreatedComment(comment);
          createCommentRef.current?.open();
        },
        openThread: (content, annotationId) => commentsCenterRef.current?.open(content, annotationId),
      },
      schedule.schedule,
    );
    return {
      session: created,
      mergeSchedule: schedule,
      operations: createOperations(created),
      lent: createLentOperations(created),
    };
  });

  useViewerLife(session, { onFound: () => setSuggestions(session.mentionable), onClosed: mergeSchedule.stop });

  const { roleOfDocument } = params;
  const context = useMemo<ViewerContextValue>(
    () => ({ roleOfDocument, suggestions, annotation: createdComment, ...lent }),
    [roleOfDocument, suggestions, createdComment, lent],
  );

  return {
    viewerRef: session.viewer,
    password,
    isFromSocket,
    loadingSyncThirdPartyFile,
    commentsCenterRef,
    createCommentRef,
    context,
    ...operations,
  };
}
