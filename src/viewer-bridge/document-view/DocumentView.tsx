/*
 * Shows the viewer page in a web view and links it to React. Properties go to the page through one
 * `PageConnection`, and events come back through it to `onChange` or the single callbacks.
 * Operations called through the ref pass through `ViewerMemory`, which records what a restarted
 * page has to be told again. Connection, memory and operations are created once per mounted
 * component, so they read current properties through `latest` instead of capturing them.
 */
import { memo, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { onAppStateChange } from '@/platform/appState';
import { copyText } from '@/platform/clipboard';
import { openExternalLink } from '@/platform/externalLinks';
import { discardPhoto } from '@/platform/files/discardPhoto';
import { takePrefetched } from '@/platform/files/prefetchFile';
import { isAndroid } from '@/platform/platformInfo';
import { showSystemAlert } from '@/platform/screen/systemAlert';
import { PageFrame } from '@/platform/webViews/PageFrame';
import { PageConnection } from '@/platform/webViews/pageConnection';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { showCopyDialog } from '@/ui/dialogs/showCopyDialog';
import { ImageAssets } from '@/ui/images/imageAssets';
import {
  createDocumentViewOperations,
  type DocumentViewOperations,
  type MountedViewer,
} from './documentViewOperations';
import type { DocumentViewProps } from './documentViewProps';
import type { NativeEvent, OperationName, PageProperties } from './messages';
import { drawsWithFinger, onPenModeChange } from './penMode';
import { warnAboutCallbacks } from './unsupported';
import { ViewerMemory } from './ViewerMemory';
import { dispatchViewerEvent } from './viewerEvents';

/**
 * Anchored at the start and not case-sensitive: `HTTPS:` and `mailto:` match, `tel:` doesn't.
 */
const WEB_OR_MAIL = /^(https?|mailto):/i;

/** Selects the properties for the viewer page. Functions and styles can't be sent. */
const pageProperties = ({ style: _style, ...props }: Partial<DocumentViewProps>) =>
  Object.fromEntries(
    Object.entries(props).filter(([, value]) => value !== undefined && typeof value !== 'function'),
  ) as PageProperties;

/** Embeds the viewer page, and connects it to properties, callbacks and operations. */
export const DocumentView = memo(function DocumentView({
  ref,
  ...props
}: DocumentViewProps & { ref?: Ref<DocumentViewOperations> }) {
  const container = useRef<View>(null);
  const latest = useRef(props);
  // Assigned during rendering, so that the functions below, which are created only once, see the
  // current properties.
  latest.current = props;
  // Set only while the component is mounted.
  const viewer = useRef<MountedViewer | undefined>(undefined);

  const [memory] = useState(() => new ViewerMemory());
  const [connection] = useState(() => {
    // Uses `saveViewState`, which is declared further down, so it must not run before the first
    // render has got there.
    const onEvent = (nativeEvent: NativeEvent) => {
      memory.recordEvent(nativeEvent);
      // Sent before and after a redaction, which needs the most memory.
      if ('onShowConfirmApplyRedactPopUp' in nativeEvent) void saveViewState();
      // A given `onChange` receives the raw event and replaces the single callbacks.
      if (latest.current.onChange) latest.current.onChange({ nativeEvent });
      else dispatchViewerEvent(nativeEvent, latest.current, (text) => showSystemAlert('Alert', text));
    };
    return new PageConnection(onEvent, {
      async readFile(url) {
        const { document = '' } = latest.current;
        // The page gets a file only if its URL equals the document's exactly, or if its origin is
        // that of the document or of an image sent to the page. Otherwise the request is rejected.
        if (url !== document && !memory.isImageOfDocument(url, document)) throw new Error('Not given by the app');
        return takePrefetched(url);
      },
      discardPhoto,
      async copyText(text) {
        // This calls the imported function, not this method, because a method's name isn't in
        // scope in its own body. A falsy result becomes a rejection, so that the page can tell
        // that copying failed.
        if (!(await copyText(text))) throw new Error('The text could not be copied');
      },
      async offerToCopy(text) {
        showCopyDialog(text);
      },
      async openUrl(url) {
        // Links with other schemes are ignored without an error.
        if (WEB_OR_MAIL.test(url)) await openExternalLink(url);
      },
      confirmSignatureLoss: () =>
        ConfirmModalService.isConfirmed({
          image: ImageAssets.TOAST_WARNING,
          title: 'Change signed document?',
          content:
            'This document has a digital signature. It will no longer be valid if you change pages or redact content.',
          labelButtonYes: 'Continue',
          labelButtonNo: 'Cancel',
        }),
    });
  });
  // Takes getters instead of values, so that one object can serve the ref for the whole life of
  // the component.
  const [operations] = useState(() =>
    createDocumentViewOperations(
      () => viewer.current,
      () => latest.current,
    ),
  );
  useImperativeHandle(ref, () => operations, [operations]);
  useEffect(() => warnAboutCallbacks(latest.current), []);

  // The system may end the web view in the background, or if memory is low. The next one restores this state.
  const [initialViewState, setInitialViewState] = useState(props.initialViewState);
  // The outer arrow is needed because `useState` calls a function that it is given. If the page
  // has no state to return or the call fails, the last saved state stays.
  const [saveViewState] = useState(
    () => () =>
      operations.getViewState().then(
        (viewState) => viewState && setInitialViewState(viewState),
        () => {},
      ),
  );
  useEffect(() => onAppStateChange((state) => state !== 'active' && void saveViewState()), [saveViewState]);

  // No dependency list: this memoized component only renders if a property has changed.
  useEffect(() => connection.setProperties(pageProperties({ ...props, initialViewState })));

  useEffect(() => {
    // Sends the mode on mount and when the property changes, then again when the pen mode changes.
    const sendPenMode = () => connection.setDrawsWithFinger(drawsWithFinger(props.useStylusAsPen));
    sendPenMode();
    return onPenModeChange(sendPenMode);
  }, [connection, props.useStylusAsPen]);

  useEffect(() => {
    const callPage = (operation: string, ...given: unknown[]) =>
      connection.call(operation as OperationName, ...(given as never));
    viewer.current = {
      // `hasRestarted` is read at each call, because the system can replace the page between two
      // calls.
      call: (operation, ...given) => memory.forwardCall(callPage, connection.hasRestarted, operation, ...given),
      measure: () => new Promise((resolve) => container.current?.measureInWindow((x, y) => resolve({ x, y }))),
    };
    return () => {
      // Cleared before closing, so that operations that a parent still holds no longer find this
      // viewer.
      viewer.current = undefined;
      connection.close();
    };
  }, [connection, memory]);

  return (
    // On phones, the page lies behind this view.
    <View ref={container} pointerEvents="box-none" style={props.style ?? styles.fill}>
      <PageFrame
        onMessage={(message, post) => {
          if (message.type === 'touch' && isAndroid) ToastService.closeAll();
          // Touch messages are passed on, too, after they have closed the toasts on Android.
          connection.receive(message, post);
        }}
      />
    </View>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
