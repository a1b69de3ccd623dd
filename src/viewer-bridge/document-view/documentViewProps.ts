/*
 * Describes the properties that a document view accepts, using types only. Simple properties are
 * listed as unions of names, one for each value type, and become optional records in
 * `DocumentViewProps`. Properties with a limited set of values are in `Choices`, the rest comes
 * from `PageProperties`, and the callbacks are derived from the event types in the messages. Only
 * `document` is required.
 */
import type { ViewProps } from 'react-native';
import type { ConfigValue } from './Config';
import type { ImportCallbacks } from './documentViewOperations';
import type { CustomToolbarItem, NativeEvent, PageProperties, ViewerEvents } from './messages';
import type { ViewerEventName } from './viewerEvents';

/**
 * A name added here becomes an optional string property without further changes. The two unions
 * below work the same way for numbers and booleans.
 */
type Texts =
  | 'source'
  | 'annotationAuthor'
  | 'currentUserName'
  | 'tabTitle'
  | 'exportPath'
  | 'openUrlPath'
  | 'overflowMenuButtonIcon';

type Numbers =
  | 'initialPageNumber'
  | 'page'
  | 'pageNumber'
  | 'zoom'
  | 'scale'
  | 'fitPolicy'
  | 'maxTabCount'
  | 'horizontalScrollPos'
  | 'verticalScrollPos'
  | 'maxSignatureCount';

type Flags =
  | 'enableAntialiasing'
  | 'showLeadingNavButton'
  | 'longPressMenuEnabled'
  | 'topToolbarEnabled'
  | 'bottomToolbarEnabled'
  | 'hideToolbarsOnTap'
  | 'documentSliderEnabled'
  | 'downloadDialogEnabled'
  | 'pageIndicatorEnabled'
  | 'keyboardShortcutsEnabled'
  | 'readOnly'
  | 'thumbnailViewEditingEnabled'
  | 'padStatusBar'
  | 'continuousAnnotationEditing'
  | 'selectAnnotationAfterCreation'
  | 'showSavedSignatures'
  | 'storeNewSignature'
  | 'isBase64String'
  | 'collabEnabled'
  | 'autoSaveEnabled'
  | 'pageChangeOnTap'
  | 'followSystemDarkMode'
  | 'multiTabEnabled'
  | 'highlighterSmoothingEnabled'
  | 'signSignatureFieldsWithStamps'
  | 'annotationPermissionCheckEnabled'
  | 'hideAnnotationToolbarSwitcher'
  | 'hideTopToolbars'
  | 'hideTopAppNavBar'
  | 'hidePresetBar'
  | 'pageStackEnabled'
  | 'showQuickNavigationButton'
  | 'photoPickerEnabled'
  | 'autoResizeFreeTextEnabled'
  | 'annotationsListEditingEnabled'
  | 'showNavigationListAsSidePanelOnLargeDevices'
  | 'restrictDownloadUsage'
  | 'userBookmarksListEditingEnabled'
  | 'imageInReflowEnabled'
  | 'tabletLayoutEnabled'
  | 'inkMultiStrokeEnabled'
  | 'hideScrollbars'
  | 'saveStateEnabled'
  | 'openSavedCopyInNewTab'
  | 'replyReviewStateEnabled'
  | 'rememberLastUsedTool'
  | 'enableReadingModeQuickMenu'
  | 'isCustomGetListUserSignatures'
  | 'isCustomBookmarkManagement'
  | 'isDocumentLocal';

/**
 * Keys that also occur in `PageProperties` are omitted there, so the types given here apply alone.
 * For example, `disabledElements` is a plain `string[]` for the page, but the app must pass values
 * of `Buttons`. Properties are written as required here, and `Partial` makes them optional later.
 */
interface Choices {
  fitMode: ConfigValue<'FitMode'>;
  layoutMode: ConfigValue<'LayoutMode'>;
  reflowOrientation: ConfigValue<'ReflowOrientation'>;
  defaultEraserType: ConfigValue<'EraserType'>;
  annotationManagerEditMode: ConfigValue<'AnnotationManagerEditMode'>;
  annotationManagerUndoMode: ConfigValue<'AnnotationManagerUndoMode'>;
  forceAppTheme: ConfigValue<'ThemeOptions'>;
  disabledElements: ConfigValue<'Buttons'>[];
  topAppNavBarRightBar: ConfigValue<'Buttons'>[];
  bottomToolbar: ConfigValue<'Buttons'>[];
  overrideToolbarButtonBehavior: ConfigValue<'Buttons'>[];
  disabledTools: ConfigValue<'Tools'>[];
  hideAnnotationMenu: ConfigValue<'Tools'>[];
  disableEditingByAnnotationType: ConfigValue<'Tools'>[];
  excludedAnnotationListTypes: ConfigValue<'Tools'>[];
  longPressMenuItems: ConfigValue<'LongPressMenu'>[];
  overrideLongPressMenuBehavior: ConfigValue<'LongPressMenu'>[];
  annotationMenuItems: ConfigValue<'AnnotationMenu'>[];
  overrideAnnotationMenuBehavior: ConfigValue<'AnnotationMenu'>[];
  overrideBehavior: ConfigValue<'Actions'>[];
  hideDefaultAnnotationToolbars: ConfigValue<'DefaultToolbars'>[];
  hideThumbnailFilterModes: ConfigValue<'ThumbnailFilterMode'>[];
  hideViewModeItems: ConfigValue<'ViewModePickerItem'>[];
  hideThumbnailsViewItems: ConfigValue<'ThumbnailsViewItem'>[];
  /**
   * One list may mix IDs of built-in toolbars with complete toolbar objects.
   */
  annotationToolbars: (ConfigValue<'DefaultToolbars'> | AppToolbar)[];
  signatureColors: { red: number; green: number; blue: number }[];
  customHeaders: Record<string, string>;
}

/**
 * Has the same fields as the custom toolbar in the messages, but `icon` and the plain strings in
 * `items` are limited to configured values.
 */
export interface AppToolbar {
  id: string;
  name: string;
  icon: ConfigValue<'ToolbarIcons'>;
  items: (ConfigValue<'Tools'> | ConfigValue<'Buttons'> | CustomToolbarItem)[];
}

/**
 * `string` replaces the page's file objects, because the app receives paths. The `path` of
 * `onFileAdded` is therefore a string here.
 */
type KnownEvents = ViewerEvents<string>;
/**
 * Events without fields pass their bare value: `onDocumentLoaded` gets true and `onDocumentError`
 * a string. Others, such as `onToolChanged`, get an object with their fields. A name that the
 * messages don't declare still gets a callback type, but its fields are unknown and must be
 * checked before use.
 */
type Callback<Name> = Name extends keyof KnownEvents
  ? KnownEvents[Name] extends true | string
    ? (value: KnownEvents[Name]) => void
    : (fields: KnownEvents[Name]) => void
  : (fields: Record<string, unknown>) => void;

type EventCallbacks = {
  /**
   * `onError` has no event of its own name in the messages, so it borrows the type of
   * `onDocumentError` and receives a string. `onLoadComplete` and `onScaleChanged` aren't declared
   * there either and fall back to unknown fields.
   */
  [Name in ViewerEventName | 'onLoadComplete' | 'onError' | 'onScaleChanged']?: Name extends 'onError'
    ? Callback<'onDocumentError'>
    : Callback<Name>;
};

/** If a property is omitted, the viewer uses its default. */
export type DocumentViewProps = { document: string } & Partial<Choices> &
  Partial<Record<Texts, string>> &
  Partial<Record<Numbers, number>> &
  Partial<Record<Flags, boolean>> &
  Omit<PageProperties, 'document' | keyof Choices> &
  EventCallbacks &
  ImportCallbacks & {
    /** Replaces the default event dispatcher. */
    onChange?(event: { nativeEvent: NativeEvent }): void;
    style?: ViewProps['style'];
  };
