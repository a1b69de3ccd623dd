/*
 * Lists the features of the viewer and joins them into one set of handlers and context values for
 * a session. Each feature is a function that gets the session and returns its parts, so features
 * share state through the session and not through each other's results. The order of the record
 * matters, because it is the order in which features are created and merged.
 */
import { annotationExport } from './annotations/annotationExport';
import { annotationImport } from './annotations/annotationImport';
import { newStamps } from './annotations/newStamp';
import { storedStamps } from './annotations/storedStamps';
import { undoRedo } from './annotations/undoRedo';
import { bookmarks } from './bookmarks/bookmarks';
import { cloudSync } from './cloud/cloudSync';
import { convertFile } from './cloud/convertFile';
import { commentThreads } from './comments/commentThreads';
import { mentionCandidates } from './comments/mentionCandidates';
import { newComment } from './comments/newComment';
import { threadsPanel } from './comments/threadsPanel';
import { deviceDocument } from './device/deviceDocument';
import { documentError } from './documentError';
import { documentLoaded } from './documentLoaded';
import { leaving } from './leaveViewer';
import { moreMenu } from './menu/ModalMoreButton';
import { sharing } from './menu/sharing';
import { editPdfNotice } from './notices/ComingSoonModal';
import { reloadNotice } from './notices/ModalReloadViewer';
import { signInOffer } from './notices/SignInOffer';
import { permissionRequest } from './permissionRequest';
import { pageTools } from './saving/pageTools';
import { redaction } from './saving/redaction';
import { savingOverlay } from './saving/SavingOverlay';
import { dialogLayer } from './session/DialogLayer';
import type { ViewerSession } from './session/ViewerSession';
import type { CreateViewerFeature, ViewerFeature } from './session/viewerFeature';
import { savedSignatures } from './signatures/signatureTool';
import { roleExplanation } from './toolbars/useMyToolbar';
import { viewerReports } from './viewerTracking';

/** All features of the viewer. The overlays of later ones are rendered on top. */
const viewerFeatures: Record<string, CreateViewerFeature> = {
  documentLoaded,
  documentError,
  leaving,
  annotationExport,
  annotationImport,
  undoRedo,
  newStamps,
  storedStamps,
  savedSignatures,
  commentThreads,
  mentionCandidates,
  threadsPanel,
  newComment,
  bookmarks,
  pageTools,
  redaction,
  moreMenu,
  sharing,
  cloudSync,
  convertFile,
  deviceDocument,
  dialogLayer,
  permissionRequest,
  roleExplanation,
  signInOffer,
  savingOverlay,
  reloadNotice,
  editPdfNotice,
  viewerReports,
};

/** Creates and merges all features. Each event can have only one handler. */
export function joinFeatures(session: ViewerSession) {
  // New objects for each call, so two open documents don't share handlers that are bound to
  // different sessions.
  const eventHandlers: ViewerFeature['eventHandlers'] = {};
  const contextValues: ViewerFeature['contextValues'] = {};
  const overlays: [name: string, overlay: ViewerFeature['overlay']][] = [];
  // `Object.entries` keeps the order in which these names were written, so `documentLoaded` is
  // created first and `viewerReports` last.
  for (const [name, create] of Object.entries(viewerFeatures)) {
    const feature = create(session);
    // A feature without handlers is fine, because `Object.assign` skips undefined sources. If two
    // features define the same event, the later one silently replaces the earlier; the handlers
    // aren't chained.
    Object.assign(eventHandlers, feature.eventHandlers);
    // The same holds for context values: the last feature that sets a key wins.
    Object.assign(contextValues, feature.contextValues);
    if (feature.overlay) overlays.push([name, feature.overlay]);
  }
  return { eventHandlers, contextValues, overlays };
}
