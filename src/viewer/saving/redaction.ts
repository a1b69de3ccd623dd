/*
 * Answers the viewer's redaction event, whose mode decides what happens: a question to the user, a
 * notice about a required role, or the storing of a written file. Confirming a redaction only
 * starts the work in the viewer. Files to be stored come in under a mode of their own and pass
 * through `save`, which also receives files from the page tools and sends the two kinds to
 * different functions.
 */
import { discardFile } from '@/platform/files/discardFile';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { handleError } from '@/services/errors/handleError';
import { DocumentLinkPermission } from '@/state/document/documentEnums';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { ImageAssets } from '@/ui/images/imageAssets';
import { REDACTED_TEXT_REMAINS, REDACTION_AREA_UNSUITABLE } from '@/viewer-bridge/document-view/messages';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { offerPermissionRequest } from '../permissionRequest';
import type { OpenViewer } from '../session/OpenViewer';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { ViewerSession } from '../session/ViewerSession';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { type RedactedContent, savePages, saveRedaction } from './fileSaving';
import type { WrittenFile } from './storeFile';

/**
 * The values must equal the strings that the viewer sends. One field carries both redaction states
 * and user roles, and a value without a case in the switch below has no effect.
 */
const RedactionMode = {
  APPLY_REDACTION_MODE: 'applyRedactionMode',
  INPROGRESS_REDACTION_MODE: 'inprogressRedactionMode',
  SAVE_REDACTION_DOCUMENT: 'saveRedactionDocument',
  ORGANIZATION_MEMBER_ROLE: 'organization_member',
  TEAM_MEMBER_ROLE: 'team_member',
  PERSONAL_ROLE: 'personal_others',
} as const;

const maxNameLength = 100;

function showRedactionError(failure: Error) {
  // The message is a code, optionally followed by a colon and a file name. Joining the rest again
  // keeps colons within the name: 'CODE:a:b.pdf' gives the name 'a:b.pdf'.
  const [code, ...rest] = failure.message.split(':');
  const name = rest.join(':').slice(0, maxNameLength);
  const holder = name ? `The attached file "${name}"` : 'A part of the file that no page shows';
  // Looks up the advice by code. Any other code gives undefined, and then the message below
  // consists of its first sentence alone.
  const advice = {
    [REDACTED_TEXT_REMAINS]: `${holder} holds the same words.`,
    [REDACTION_AREA_UNSUITABLE]: 'Please mark a larger area, or the whole line.',
  }[code];
  // File names must not be reported.
  const error = advice ? new Error(code) : failure;
  handleError({ error, customMessage: ['Can not apply redaction this time!', advice].filter(Boolean).join(' ') });
}

function confirmRedaction(viewer: OpenViewer) {
  void ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Apply redaction?',
    content: 'This action will permanently remove all items selected for redaction. It cannot be undone.',
    labelButtonYes: 'Apply',
    labelButtonNo: 'Cancel',
    onPressYes: () => {
      // Reads the viewer when the button is pressed, because it may have been closed while the
      // dialog was open. In that case the whole chain, including `catch`, is skipped.
      viewer.current?.applyRedaction().catch(showRedactionError);
    },
  });
}

/**
 * Handles its own failure, so callers can ignore the promise. Without an open viewer it returns
 * undefined.
 */
const discard = (viewer: OpenViewer) =>
  viewer.current
    ?.discardChangesRedaction()
    .catch((error) => handleError({ error, customMessage: 'Can not discard change Redaction!' }));

/**
 * Unless the user discards the changes, closing the dialog ends in `stay`, which tells the session
 * not to leave.
 */
function confirmLeavingRedaction(session: ViewerSession) {
  const { viewer } = session;
  const stay = () => session.decideLeaving(false);
  // Tells a rejection of the dialog's promise after 'Discard Changes' from other rejections, which
  // count as staying. It therefore has to be set as soon as that button is pressed.
  let isDiscarded = false;
  const { isDontShowModelWarningRedactionChange: askedNoMore } = StorageKey;
  // With the remembered choice, the changes are discarded without a question, and `stay` is not
  // called.
  if (LocalStorageService.getBoolean(askedNoMore)) {
    void discard(viewer);
    return;
  }
  // Writes only when the box is ticked, so an unticked box leaves the stored setting alone. The
  // tick counts with either button: even after 'Keep editing', the next leaving discards without
  // asking.
  const remember = (isTicked: boolean) => isTicked && LocalStorageService.save(askedNoMore, true);
  ConfirmModalService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'You are leaving redaction mode',
    content: 'Changes you made so far will not be saved.',
    labelButtonYes: 'Keep editing',
    labelButtonNo: 'Discard Changes',
    checkBox: true,
    contentCheckbox: 'Do not ask me again',
    onPressYes(isTicked) {
      remember(isTicked);
      // Where the platform cannot skip the warning, the viewer is told on every press. Otherwise
      // it only needs to hear about a ticked box.
      if (!viewerPlatform.canSkipRedactionWarning) void viewer.current?.onKeepEditingRedaction();
      else if (isTicked) void viewer.current?.setIsRedactionProgressAgain(true);
    },
    onPressNo(isTicked) {
      remember(isTicked);
      isDiscarded = true;
      void discard(viewer);
    },
  }).then(stay, () => isDiscarded || stay());
}

const showRequiredRole = (role: string) =>
  void ConfirmModalService.show({
    image: ImageAssets.IC_REQUEST_PERMISSION,
    title: 'Permission required',
    content: `Only ${role} can use this feature.`,
    labelButtonYes: 'Ok, got it',
  });

function save(
  annotations: SharedAnnotations,
  {
    path,
    isFromPageTool,
    pageRevision,
    deletedAnnotIds = [],
    clearedFields = [],
    redactedAreas = [],
  }: Partial<WrittenFile & RedactedContent> & { isFromPageTool?: boolean },
) {
  const { pages } = annotations;
  // Comes before the early returns, so that the busy state also ends when no file was written.
  pages.viewer.setBusy(false);
  // The viewer has already reported the error.
  if (!path) return;
  // Applies to files from the page tools only. A redacted file goes on to `saveRedaction` even if
  // the pages are outdated.
  if (pages.isOutdated && isFromPageTool) {
    // Another user has stored a newer file. The server applies the page steps to that one.
    void discardFile(path);
    return;
  }
  const written = { path, pageRevision };
  // Gives the areas the revision of the written file, so that both refer to the same state of the
  // pages.
  const areas = redactedAreas.map((area) => ({ ...area, pageRevision }));
  const removed = { deletedAnnotIds, clearedFields, redactedAreas: areas };
  // What was removed matters only for a redaction. `savePages` gets just the file and its
  // revision.
  void (isFromPageTool ? savePages(pages, written) : saveRedaction(annotations, written, removed));
}

export const redaction: CreateViewerFeature = (session) => {
  const { annotations, viewer } = session;
  return {
    eventHandlers: {
      onShowConfirmApplyRedactPopUp({ redactionMode, ...file }) {
        switch (redactionMode) {
          case RedactionMode.APPLY_REDACTION_MODE:
            return confirmRedaction(viewer);
          case RedactionMode.INPROGRESS_REDACTION_MODE:
            return confirmLeavingRedaction(session);
          case RedactionMode.SAVE_REDACTION_DOCUMENT:
            return save(annotations, file);
          case RedactionMode.PERSONAL_ROLE:
            return offerPermissionRequest(viewer, DocumentLinkPermission.Edit);
          case RedactionMode.TEAM_MEMBER_ROLE:
            return showRequiredRole('the Team Admin role');
          case RedactionMode.ORGANIZATION_MEMBER_ROLE:
            return showRequiredRole('Zurava Owner or Admin roles');
        }
      },
    },
  };
};
