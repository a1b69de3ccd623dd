/*
 * Lays out the viewer screen and connects an opened document with the native-style `DocumentView`.
 * `Viewer` keeps one page slot and renders the prepared page even without params. Once params
 * arrive, `OpenedDocument` mounts inside the slot's context, collects state from the session hooks
 * and the store, and passes it down as props, with the feature overlays rendered after the view.
 */
import { type RouteProp, useIsFocused } from '@react-navigation/native';
import { Fragment, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PreparedPage } from '@/platform/webViews/PageFrame';
import { PageSlot, PageSlotContext } from '@/platform/webViews/PageSlot';
import { getStylusAsPen } from '@/state/app/appSelectors';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { ownBookmarks } from '@/state/document/pageBookmarks';
import { useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';
import { Config } from '@/viewer-bridge/document-view/Config';
import { DocumentView } from '@/viewer-bridge/document-view/DocumentView';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { getPermissionRedaction } from './annotations/viewerRules';
import type { ViewerParams } from './session/openingParams';
import { useViewerDocument } from './session/useViewerDocument';
import { useMyToolbar } from './toolbars/useMyToolbar';
import {
  documentExtension,
  editMode,
  fixedProperties,
  isImageOnRemoteStorage,
  roleForViewer,
} from './toolbars/viewerProperties';
import { useViewer } from './useViewer';

/**
 * These two arrays are created once, so `disabledTools` keeps the same reference between renders
 * unless the choice itself changes.
 */
const withoutFilling = [Config.Tools.formFill];
const withAllTools: typeof withoutFilling = [];

/**
 * Separate from `Viewer` because its hooks need params, and hooks can't be called conditionally.
 */
function OpenedDocument({ params }: { params: ViewerParams }) {
  const { roleOfDocument, initialToolbar, initialViewState } = params;
  // `viewer` is the ref that `DocumentView` fills below. `useViewerDocument` gets the same ref, so
  // both hooks work with one viewer.
  const { viewer, password, context, eventHandlers, overlays, isCoveredBelow } = useViewer(params);
  const document = useViewerDocument(viewer);
  const toolbar = useMyToolbar(roleOfDocument, document);
  const { email } = useAppSelector(getCurrentUser);
  const useStylusAsPen = useAppSelector(getStylusAsPen);

  // Without an email, the viewer draws as 'Guest', the name that `withAuthor` in
  // `annotationEmit.ts` replaces once someone has signed in. Changing it here alone would break
  // that match. The form filling tool is disabled only while `isShowInformation` is set.
  return (
    // The key recreates the viewer with a new password, which also closes its dialogs.
    <ViewerContext.Provider key={password} value={context}>
      <DocumentView
        {...fixedProperties}
        {...eventHandlers}
        ref={viewer}
        document={document.signedUrl ?? ''}
        documentExtension={documentExtension(document)}
        password={password}
        roleOfDocument={roleForViewer(roleOfDocument, document)}
        annotationManagerEditMode={editMode(roleOfDocument)}
        currentUser={email || 'Guest'}
        documentService={document.service}
        isImageOnRemoteStorage={isImageOnRemoteStorage(document)}
        roleRedactionDocuments={getPermissionRedaction({ roleOfDocument }).modalType}
        useStylusAsPen={useStylusAsPen}
        isCoveredBelow={isCoveredBelow}
        initialToolbar={initialToolbar}
        initialViewState={initialViewState}
        annotationToolbars={toolbar.myToolbar}
        disabledElements={toolbar.disabledElements}
        disabledTools={toolbar.isShowInformation ? withoutFilling : withAllTools}
        bookmarkLists={ownBookmarks(document.bookmarks, email)}
        pageRevision={document.pageRevision}
        manipulationSteps={document.manipulationStep?.trim() ?? ''}
      />
      {overlays.map(([name, overlay]) => (
        <Fragment key={name}>{overlay}</Fragment>
      ))}
    </ViewerContext.Provider>
  );
}

/** On phones, rendered without params before a document is chosen, so that the viewer page is ready by then. */
export function Viewer({ route: { params } }: { route: RouteProp<{ viewer: ViewerParams | undefined }> }) {
  // The initializer function runs only on the first render, so the prepared page and the document
  // share one slot for the screen's lifetime, also when the params change.
  const [slot] = useState(() => new PageSlot());
  const { top, bottom } = useSafeAreaInsets();
  // The page gets the same insets as the padding around the document, so both leave out the same
  // areas. It counts as covered while another screen has the focus. The page stays outside the
  // `params` condition, since it must exist before a document is chosen.
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
      <PreparedPage slot={slot} style={{ top, bottom }} isCovered={!useIsFocused()} />
      <PageSlotContext value={slot}>{params && <OpenedDocument params={params} />}</PageSlotContext>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
