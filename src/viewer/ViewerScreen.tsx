import type { RouteProp } from '@react-navigation/native';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { ModalCreateComment } from '@/comments/ModalCreateComment';
import { isIOS } from '@/platform/platformFacts';
import { Crashlog } from '@/services/crashlog';
import { getStylusAsPen } from '@/state/app/appSelectors';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { Loading, LoadingSyncDocument } from '@/ui/components/Loading';
import { Colors } from '@/ui/theme/colors';
import { Config } from '@/viewer-bridge/document-view/Config';
import { DocumentView } from '@/viewer-bridge/document-view/DocumentView';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';
import { ComingSoonModal } from './ComingSoonModal';
import { ComingSoonService } from './comingSoonService';
import { ModalReloadViewer } from './ModalReloadViewer';
import type { ViewerParams } from './opening/openingParams';
import { LoadingSyncSignature } from './signatures/LoadingSyncSignature';
import { useMyToolbar } from './useMyToolbar';
import { useViewer } from './useViewer';
import {
  documentExtension,
  editMode,
  fixedProperties,
  isImageOnRemoteStorage,
  roleForViewer,
} from './viewerProperties';
import { getPermissionRedaction } from './viewerRules';
import { CustomPDFCoreToolBar } from './viewerToolbars';
import { trackViewerReport } from './viewerTracking';

const withoutFilling = [Config.Tools.formFill];
const withAllTools: typeof withoutFilling = [];

const collaboratorsText =
  'Several updates have been made to this file by your collaborators. We’re syncing data to get your file updated  while keeping the changes you’ve made so far.';

const onCurrentToolbarChanged = ({ toolbar }: { toolbar: string }) => {
  if (toolbar === CustomPDFCoreToolBar.CustomPDFCore_EditPDF) ComingSoonService.show();
};

const onAnnotationToolbarItemPressFor =
  (showInformation: () => void) =>
  ({ id }: { id: string }) => {
    if (id === 'info') showInformation();
  };

/** One document in the viewer, with everything that opens over it. */
export function Viewer({ route }: { route: RouteProp<{ viewer: ViewerParams }> }) {
  const { roleOfDocument, initialToolbar } = route.params;
  const viewer = useViewer(route.params);
  const toolbar = useMyToolbar(roleOfDocument);
  const document = useAppSelector(getDocumentDetailState);
  const { email } = useAppSelector(getCurrentUser);
  const useStylusAsPen = useAppSelector(getStylusAsPen);
  const onAnnotationToolbarItemPress = useMemo(
    () => onAnnotationToolbarItemPressFor(toolbar.handlePressPermissionInfo),
    [toolbar],
  );

  return (
    // A new password opens the file anew, with everything above it closed.
    <ViewerContext.Provider key={viewer.password} value={viewer.context}>
      <View style={styles.page}>
        <DocumentView
          {...fixedProperties}
          ref={viewer.viewerRef}
          document={document.signedUrl ?? ''}
          documentExtension={documentExtension(document)}
          password={viewer.password}
          roleOfDocument={roleForViewer(roleOfDocument, document)}
          annotationManagerEditMode={editMode(roleOfDocument)}
          currentUser={email || 'Guest'}
          documentService={document.service}
          isImageOnRemoteStorage={isImageOnRemoteStorage(document)}
          roleRedactionDocuments={getPermissionRedaction({ roleOfDocument }).modalType}
          useStylusAsPen={useStylusAsPen}
          initialToolbar={initialToolbar}
          annotationToolbars={toolbar.myToolbar}
          disabledElements={toolbar.disabledElements}
          disabledTools={toolbar.isShowInformation ? withoutFilling : withAllTools}
          manipulationSteps={document.manipulationStep?.trim() ?? ''}
          transformXfdfCommandsBeforeImport={viewer.transformXfdfCommandsBeforeImport}
          onDidImportAnnotations={viewer.onDidImportAnnotations}
          onDocumentLoaded={viewer.onDocumentLoaded}
          onDocumentError={viewer.onDocumentError}
          onExportAnnotationCommand={viewer.onExportXfdfCommand}
          onFormFieldValueChanged={viewer.onFormFieldValueChanged}
          handleDataUndoRedoCenter={viewer.handleDataUndoRedoCenter}
          onAddNewStamp={viewer.onAddNewStamp}
          onGetUserListSignature={viewer.onGetUserListSignature}
          onProgressLoadingSignature={viewer.onProgressLoadingSignature}
          onAddNewSignature={viewer.onAddNewSignature}
          onDeleteSignature={viewer.onDeleteSignature}
          onCommentHistoryPressed={viewer.onCommentHistoryPressed}
          onNotesHistoryPressed={viewer.onNotesHistoryPressed}
          onAnnotationMenuPress={viewer.openCommentInCommentList}
          onAnnotationToolbarItemPress={onAnnotationToolbarItemPress}
          onCurrentToolbarChanged={onCurrentToolbarChanged}
          onToolChanged={viewer.onToolChanged}
          onDismissLoading={viewer.onDismissLoading}
          onLeadingNavButtonPressed={viewer.onLeadingNavButtonPressed}
          onShowModalRequestPermissionEdit={viewer.onShowModalRequestPermissionEdit}
          onShowModalRequestPermissionComment={viewer.onShowModalRequestPermissionComment}
          onTrackingEvents={trackViewerReport}
          onLogCrashEvents={Crashlog.trackEvents}
        />
        <ModalReloadViewer password={viewer.password} />
        {viewer.loadingSyncThirdPartyFile && <Loading useModalWrapper message="Syncing" />}
        {isIOS && <LoadingSyncSignature />}
        {viewer.isFromSocket && <LoadingSyncDocument useModalWrapper message={collaboratorsText} />}
        <ModalCreateComment ref={viewer.createCommentRef} />
        <ComingSoonModal
          onClosed={() => viewer.viewerRef.current?.setCurrentToolbar(CustomPDFCoreToolBar.CustomPDFCore_Annotate)}
        />
      </View>
    </ViewerContext.Provider>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.WHITE } });
