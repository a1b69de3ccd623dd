/*
 * Turns one message from the viewer page into callback calls. `dispatchViewerEvent` finds the
 * first known event name with a truthy value, `argumentsFor` picks the fields listed for it, and
 * the result goes to the callback of that name and to the one under its alias. The tables drive
 * all of this, so a new event needs an entry there rather than new code.
 */
import type { EventName } from './messages';
import { unsupportedEvents } from './unsupported';

/**
 * Fields that are passed to the callback of each event. The order matters: the first name found in a message counts.
 * Null means no argument, and 'value' the value of the event's own key. Callbacks with fields also get `pageRevision`,
 * because page numbers mean nothing without it.
 */
const sentEvents = {
  onLeadingNavButtonPressed: null,
  onHandleDocumentOnMyDevice: null,
  onMoreButtonPressed: null,
  onCommentHistoryPressed: null,
  onNotesHistoryPressed: null,
  onSharePressed: null,
  onShowModalRequestPermissionEdit: null,
  onShowModalRequestPermissionComment: null,
  onLogCrashEvents: ['eventName', 'eventInfo'],
  onTrackingEvents: ['eventName', 'eventInfo', 'pageNumbers', 'eventData'],
  onDocumentLoaded: 'value',
  onFormFieldValueChanged: ['fields', 'isUndo'],
  onAnnotationToolbarItemPress: ['id'],
  onDocumentError: 'value',
  onExportAnnotationCommand: [
    'action',
    'xfdfCommand',
    'annotations',
    'imageRemoteId',
    'isMigrateDataProcess',
    'isRedactionMode',
    'annotationType',
  ],
  onAnnotationMenuPress: ['annotationMenu', 'annotations'],
  onToolChanged: ['previousTool', 'tool'],
  onRotatePages: ['pageNumbers'],
  onAddedBlankedPages: ['pageNumbers', 'totalPages'],
  onDeletePages: ['pageNumbers', 'totalPages', 'deletedAnnotIds'],
  onMovePages: ['pagesToMove', 'insertBeforePage'],
  onShowConfirmApplyRedactPopUp: [
    'redactionMode',
    'isResetUndoRedoStatus',
    'isFromPageTool',
    'path',
    'deletedAnnotIds',
    'clearedFields',
    'redactedAreas',
  ],
  onDismissLoading: ['onDismissLoadingStatus'],
  onCurrentToolbarChanged: ['toolbar'],
  onAddNewSignature: ['onSignatureChangeValue'],
  onDeleteSignature: ['onSignatureChangeValue'],
  onProgressLoadingSignature: ['progress'],
  onUserBookmarkEvent: ['onUserBookmarkEventType', 'pageNumbers', 'totalPages', 'byPassTitleInputPopUp'],
  onFileAdded: ['pageNumber', 'mimeType', 'fileURL', 'totalPagesBeforeMerge', 'totalPages', 'typeMergePage', 'path'],
  onAddNewStamp: [
    'uriStampImage',
    'annotId',
    'pageNumber',
    'xfdfCommand',
    'migrateSignature',
    'totalSignaturesMigrate',
    'isMigrateData',
  ],
  handleDataUndoRedoCenter: ['annotationId', 'xfdf', 'isDeleteAnnot', 'isUndo', 'action', 'annotations'],
  onGetUserListSignature: null,
  startSaveToTavixStorage: ['uri'],
} as const satisfies Record<EventName, readonly string[] | 'value' | null>;

/**
 * Spreading `sentEvents` first puts its names ahead of the unsupported ones in the search. A
 * message with both `onPageChanged` and `onDocumentLoaded` counts as `onDocumentLoaded`.
 */
const eventFields = { ...sentEvents, ...unsupportedEvents };

export type ViewerEventName = keyof typeof eventFields;
const viewerEventNames = Object.keys(eventFields) as ViewerEventName[];

type Fields = Record<string, unknown>;

/** Second names under which the app can set these callbacks. */
const eventAliases: Partial<Record<ViewerEventName, string>> = {
  onDocumentLoaded: 'onLoadComplete',
  onDocumentError: 'onError',
  onZoomChanged: 'onScaleChanged',
};

function argumentsFor(name: ViewerEventName, event: Fields): unknown[] {
  const fields = eventFields[name];
  if (fields === null) return [];
  if (fields === 'value') return [event[name]];
  // Copies only listed fields, so additional ones in the message never reach the app. A listed
  // field that is absent becomes undefined: `{ onToolChanged: true, tool: 'a' }` gives
  // `previousTool` and `pageRevision` as undefined.
  return [Object.fromEntries([...fields, 'pageRevision'].map((field) => [field, event[field]]))];
}

/** Calls the callback of an event. `showError` is used for errors without a callback. */
export function dispatchViewerEvent(nativeEvent: object, callbacks: object, showError: (text: string) => void) {
  const event = nativeEvent as Fields;
  const listeners = callbacks as Fields;
  // The value must be truthy, not just present. An `onDocumentError` with an empty text is
  // therefore no event, and neither callback nor alert follows.
  const name = viewerEventNames.find((key) => event[key]);
  if (!name) return;
  const given = argumentsFor(name, event);
  // The alias `onScaleChanged` expects the value under another key: `zoom: 2` arrives there as `{
  // scale: 2 }`, without `pageRevision`. Other aliases get the same arguments as the main
  // callback.
  const secondGiven = name === 'onZoomChanged' ? [{ scale: event.zoom }] : given;
  // Set by either callback, so an app that listens only to `onError` doesn't get the alert as
  // well.
  let isHandled = false;
  const call = (callback: unknown, values: unknown[]) => {
    if (typeof callback !== 'function') return;
    isHandled = true;
    callback(...values);
  };
  call(listeners[name], given);
  call(listeners[eventAliases[name] ?? ''], secondGiven);
  if (name === 'onDocumentError' && !isHandled) showError(String(event[name]));
}
