import type { ViewState } from '@/viewer-bridge/document-view/messages';

/** How the user got to the document. */
interface OpeningSource {
  fromShareExtension?: boolean;
  fromDeeplink?: boolean;
  fromGoogle?: boolean;
  fromTemplateLink?: boolean;
  fromEmail?: boolean;
}

/** Parameters of the route "document_loading", by which every document is opened. */
export interface DocumentLoadingParams extends OpeningSource {
  documentId?: string;
  /** An annotation or comment that the viewer opens at once. */
  defaultAnnotationId?: string;
  /** The password with which the document was open before a reload. */
  defaultPassword?: string;
  /** Path of a file from another app. Requires `fromShareExtension`. */
  urlLocal?: string;
  sizeFile?: number;
  nameDocument?: string;
  newSignUp?: boolean;
  initialToolbar?: string;
  /** Where the user was. Other users may have changed the pages since. */
  initialViewState?: ViewState;
}

/** Parameters of the route "viewer". Only the opening screen writes them. */
export interface ViewerParams extends OpeningSource {
  /** Key of the viewer's document in the store. */
  viewerId: string;
  defaultAnnotationId?: string;
  /** The comment that the default annotation replies to. */
  parentId: string;
  /** In upper case. Empty for local files. */
  roleOfDocument: string;
  /** Empty if the file needs no password, undefined if that wasn't checked. */
  passwordProps?: string;
  newSignUp?: boolean;
  initialToolbar?: string;
  initialViewState?: ViewState;
  timeUserClickOpenDocumentMS: number;
  timeToStartDownloadMS: number;
  timeToDownloadCompleteMS: number;
}
