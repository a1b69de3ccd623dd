/*
 * Provides properties for the document viewer: a constant set for every document, and functions
 * that derive the values that depend on the document or the user's role. The functions keep no
 * state, so the same input gives the same result.
 */
import { isImage } from '@/services/texts/fileNames';
import { DocService, RoleOfDocument } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';
import {
  convertMimeTypeToLowerCase,
  extensionOfMimeType,
  objectFileFormatMicrosoft,
} from '@/state/document/fileNameExtension';
import { Config } from '@/viewer-bridge/document-view/Config';
import type { DocumentViewProps } from '@/viewer-bridge/document-view/documentViewProps';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';

const { Actions, AnnotationManagerEditMode, AnnotationMenu, LongPressMenu } = Config;

/** The same for every document. Constant, so that the viewer doesn't see changed properties. */
export const fixedProperties = {
  collabEnabled: true,
  autoSaveEnabled: false,
  selectAnnotationAfterCreation: false,
  continuousAnnotationEditing: true,
  inkMultiStrokeEnabled: true,
  rememberLastUsedTool: false,
  followSystemDarkMode: false,
  tabletLayoutEnabled: false,
  hideToolbarsOnTap: false,
  pageIndicatorEnabled: true,
  showLeadingNavButton: true,
  leadingNavButtonIcon: viewerPlatform.leadingNavButtonIcon,
  longPressMenuEnabled: true,
  longPressMenuItems: [LongPressMenu.copy],
  annotationMenuItems: [
    AnnotationMenu.redact,
    AnnotationMenu.redaction,
    AnnotationMenu.delete,
    AnnotationMenu.note,
    AnnotationMenu.style,
  ],
  overrideAnnotationMenuBehavior: [AnnotationMenu.note],
  overrideBehavior: [Actions.stickyNoteShowPopUp],
  bottomToolbarEnabled: true,
  bottomToolbar: viewerPlatform.bottomToolbar,
  isCustomGetListUserSignatures: true,
  isCustomBookmarkManagement: true,
} satisfies Partial<DocumentViewProps>;

/** If empty, the viewer detects the type from the file's content. */
export function documentExtension({ service, mimeType }: DocumentDetail) {
  // Images from Dropbox are passed as 'png' whatever their actual format. The type of other
  // Dropbox files is left to the viewer.
  if (service === DocService.DROPBOX) return isImage(mimeType) ? 'png' : '';
  // From here on, only documents of the `LOCAL` service remain.
  if (service !== DocService.LOCAL) return '';
  // A document without a MIME type is treated as a PDF.
  if (!mimeType) return 'pdf';
  // Microsoft formats have their own conversion. Other types use the general lookup, and a type
  // unknown to it ends up as 'pdf', too.
  return objectFileFormatMicrosoft[mimeType]
    ? convertMimeTypeToLowerCase(mimeType)
    : (extensionOfMimeType(mimeType) ?? 'pdf');
}

/** Users who opened the document by its link have the permission of the link. */
export const roleForViewer = (role: string, { shareSetting }: DocumentDetail) =>
  (role === RoleOfDocument.GUEST ? shareSetting?.permission : role)?.toLowerCase();

/**
 * A role without this permission can still edit the user's own annotations.
 */
export const editMode = (role: string) =>
  hasViewerPermission(role, 'changeAnnotationsOfOthers')
    ? AnnotationManagerEditMode.All
    : AnnotationManagerEditMode.Own;

/**
 * Looks only at the service and not at the file type, so it is true for a PDF there as well.
 * Callers that need an image must check the type themselves.
 */
export const isImageOnRemoteStorage = ({ service }: DocumentDetail) =>
  service === DocService.LOCAL || service === DocService.GOOGLE;
