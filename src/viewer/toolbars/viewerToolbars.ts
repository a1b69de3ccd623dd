/*
 * Builds the list of annotation toolbars for the document viewer and the list of buttons to hide.
 * The toolbar objects are constants shared by every call, and `viewerToolbars` picks from them by
 * role, storage service and whether PDF editing is offered. `hiddenButtons` has to agree with it
 * on the edit menu: in a viewing role the button is left out of the toolbars here and also listed
 * as hidden.
 */
import { DocService } from '@/state/document/documentEnums';
import { Config } from '@/viewer-bridge/document-view/Config';
import type { AppToolbar, DocumentViewProps } from '@/viewer-bridge/document-view/documentViewProps';

const { Buttons, DefaultToolbars, Tools, ToolbarIcons } = Config;

export const CustomPDFCoreToolBar = {
  CustomPDFCore_Annotate: 'CustomPDFCore_Annotate',
  CustomPDFCore_Draw: 'CustomPDFCore_Draw',
  CustomPDFCore_Fill_and_Sign: 'CustomPDFCore_Fill_and_Sign',
  CustomPDFCore_Redaction: 'CustomPDFCore_Redaction',
  CustomPDFCore_Insert: 'CustomPDFCore_Insert',
  CustomPDFCore_EditPDF: 'CustomPDFCore_EditPDF',
} as const;

const annotate: AppToolbar = {
  id: CustomPDFCoreToolBar.CustomPDFCore_Annotate,
  name: 'Annotate',
  icon: ToolbarIcons.Annotate,
  items: [
    Tools.annotationEraserTool,
    Tools.annotationCreateTextHighlight,
    Tools.annotationCreateFreeText,
    Tools.annotationCreateFreeHand,
    Tools.annotationCreateTextUnderline,
    Tools.annotationCreateTextSquiggly,
    Tools.annotationCreateTextStrikeout,
    Tools.annotationCreateSticky,
    Tools.annotationCreateStamp,
  ],
};

const draw: AppToolbar = {
  id: CustomPDFCoreToolBar.CustomPDFCore_Draw,
  name: 'Draw',
  icon: ToolbarIcons.Draw,
  items: [
    Tools.annotationEraserTool,
    Tools.annotationCreateFreeHand,
    Tools.annotationCreateRectangle,
    Tools.annotationCreateEllipse,
    Tools.annotationCreateLine,
    Tools.annotationCreateArrow,
    Tools.annotationCreatePolyline,
    Tools.annotationCreatePolygon,
    Tools.annotationCreatePolygonCloud,
    Tools.annotationCreateSticky,
  ],
};

const fillAndSign: AppToolbar = {
  id: CustomPDFCoreToolBar.CustomPDFCore_Fill_and_Sign,
  name: 'Fill and Sign',
  icon: ToolbarIcons.FillAndSign,
  items: [
    Tools.annotationCreateSignature,
    Tools.annotationCreateFreeText,
    Tools.annotationCreateFreeTextDate,
    Tools.annotationCreateSticky,
    Tools.annotationCreateCheckMark,
    Tools.annotationCreateCross,
  ],
};

const redact: AppToolbar = {
  id: CustomPDFCoreToolBar.CustomPDFCore_Redaction,
  name: 'Redact',
  icon: ToolbarIcons.Redaction,
  items: [Tools.annotationCreateRedactionText, Tools.annotationCreateRedaction, Tools.annotationCreateSticky],
};

const editPDF: AppToolbar = {
  id: CustomPDFCoreToolBar.CustomPDFCore_EditPDF,
  name: 'Edit PDF',
  icon: ToolbarIcons.EditPDF,
  items: [],
};

interface ToolbarRules {
  /** True if the user can only view or comment. */
  isViewingRole: boolean;
  /**
   * Adds only the Edit PDF toolbar, whatever the role is.
   */
  isEditPDFOffered: boolean;
  /**
   * Without a service there is no Redact toolbar, because undefined doesn't equal
   * `DocService.LOCAL`.
   */
  service?: string;
}

/** In display order. */
export function viewerToolbars({ isViewingRole, isEditPDFOffered, service }: ToolbarRules) {
  // Copies the toolbar and its items instead of pushing to them. The constants are shared, so a
  // push would add one more button on each call and would leak it to viewing roles.
  const withEditMenu = (toolbar: AppToolbar): AppToolbar =>
    isViewingRole ? toolbar : { ...toolbar, items: [...toolbar.items, Buttons.editMenuButton] };
  // An editor of a `LOCAL` document with PDF editing offered gets six: View, Annotate, Draw, Fill
  // and Sign, Redact, Edit PDF. With another service and no PDF editing, the first four remain.
  // Redact and Edit PDF don't pass through `withEditMenu`, so they have no edit menu button.
  const toolbars: NonNullable<DocumentViewProps['annotationToolbars']> = [
    DefaultToolbars.View,
    ...[annotate, draw, fillAndSign].map(withEditMenu),
    // Redaction replaces the stored file, which only works in Tavix storage.
    ...(service === DocService.LOCAL ? [redact] : []),
    ...(isEditPDFOffered ? [editPDF] : []),
  ];
  return toolbars;
}

/**
 * The annotation list and reflow buttons are hidden for everyone.
 */
export const hiddenButtons = (isViewingRole: boolean, isBookmarking: boolean) => [
  Buttons.annotationListButton,
  Buttons.reflowButton,
  ...(isBookmarking ? [] : [Buttons.userBookmarkListButton]),
  ...(isViewingRole ? [Buttons.editMenuButton] : []),
];
