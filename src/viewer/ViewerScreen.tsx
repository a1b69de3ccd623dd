import type { RouteProp } from '@react-navigation/native';
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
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

const withoutFilling = [Config.Tools.formFill];
const withAllTools: typeof withoutFilling = [];

export function Viewer({ route }: { route: RouteProp<{ viewer: ViewerParams }> }) {
  const { roleOfDocument, initialToolbar, initialViewState } = route.params;
  const { viewer, password, context, eventHandlers, overlays } = useViewer(route.params);
  const document = useViewerDocument(viewer);
  const toolbar = useMyToolbar(roleOfDocument, document);
  const { email } = useAppSelector(getCurrentUser);
  const useStylusAsPen = useAppSelector(getStylusAsPen);
  const { top, bottom } = useSafeAreaInsets();

  return (
    // The key recreates the viewer with a new password, which also closes its dialogs.
    <ViewerContext.Provider key={password} value={context}>
      <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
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
      </View>
    </ViewerContext.Provider>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
