/*
 * Shows the PDF viewer on a browser page of its own, configured by constants instead of app state.
 * The address supplies the file and password, read once at the first render. Control then runs
 * both ways: events from the viewer are added to a list drawn below it, and calls on
 * `window.playground` are passed to the viewer through a ref. Without a file only a hint is drawn,
 * although the global is still installed.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { CustomPDFCoreToolBar, viewerToolbars } from '@/viewer/toolbars/viewerToolbars';
import { Config } from '@/viewer-bridge/document-view/Config';
import { DocumentView } from '@/viewer-bridge/document-view/DocumentView';
import type { DocumentViewOperations } from '@/viewer-bridge/document-view/documentViewOperations';
import type { DocumentViewProps } from '@/viewer-bridge/document-view/documentViewProps';

declare global {
  interface Window {
    /** For scripts and the browser's console. */
    playground?: { call(operation: string, ...given: unknown[]): Promise<unknown> };
  }
}

const { AnnotationMenu, Buttons, LongPressMenu, ToolbarIcons, Tools } = Config;

/** Includes tools that the app doesn't offer. */
const toolbars: DocumentViewProps['annotationToolbars'] = [
  ...viewerToolbars({ isViewingRole: false, isEditPDFOffered: false }),
  {
    id: CustomPDFCoreToolBar.CustomPDFCore_Redaction,
    name: 'Redact',
    icon: ToolbarIcons.Redaction,
    items: [Tools.annotationCreateRedactionText, Tools.annotationCreateRedaction, Tools.annotationCreateSticky],
  },
];
const hidden = [Buttons.annotationListButton, Buttons.reflowButton];
const annotationMenu = [
  AnnotationMenu.redact,
  AnnotationMenu.redaction,
  AnnotationMenu.delete,
  AnnotationMenu.note,
  AnnotationMenu.style,
];
const bottomToolbar = [Buttons.outlineListButton, Buttons.thumbnailsButton];
const longPressMenu = [LongPressMenu.copy];

/**
 * A relative `file` is resolved against the page: on /playground, `file=docs/a.pdf` gives
 * /docs/a.pdf on the same origin, while an absolute URL keeps its own. A file URL that contains
 * `&` has to be percent-encoded, or the query would cut it there. Text that doesn't parse as a URL
 * makes the constructor throw.
 */
function readQuery() {
  const asked = new URLSearchParams(window.location.search);
  const file = asked.get('file');
  return { file: file ? new URL(file, window.location.href).href : '', password: asked.get('password') ?? '' };
}

/**
 * Runs the viewer without an account or server. `?file=URL&password=…` opens a file, every event is logged on the page,
 * and `window.playground.call(operation, …arguments)` calls the viewer.
 */
export function Playground() {
  const viewer = useRef<DocumentViewOperations>(null);
  // Events are appended with an updater function, so several that arrive before the next render
  // are all kept.
  const [events, setEvents] = useState<string[]>([]);
  const [{ file, password }] = useState(readQuery);

  useEffect(() => {
    window.playground = {
      async call(operation, ...given) {
        // The ref is read for each call, so an absent or replaced viewer is noticed. A null viewer
        // and an unknown name both end in the same rejected promise.
        const operations = viewer.current as Record<
          string,
          ((...given: unknown[]) => Promise<unknown>) | undefined
        > | null;
        const call = operations?.[operation];
        if (!call) throw new Error(`The viewer has no operation ${operation}`);
        return call(...given);
      },
    };
    return () => {
      delete window.playground;
    };
  }, []);

  // Placed after the hooks, which have to run in the same order on every render.
  if (!file) return <Text style={styles.hint}>Add the URL of a PDF file: /playground?file=URL</Text>;
  return (
    <View style={styles.page}>
      <DocumentView
        ref={viewer}
        document={file}
        password={password}
        roleOfDocument="owner"
        annotationManagerEditMode="all"
        currentUser="playground@tavix.example"
        documentService="s3"
        isImageOnRemoteStorage={false}
        roleRedactionDocuments=""
        annotationToolbars={toolbars}
        disabledElements={hidden}
        annotationMenuItems={annotationMenu}
        longPressMenuItems={longPressMenu}
        bottomToolbar={bottomToolbar}
        leadingNavButtonIcon="ic_arrow_back_white_24dp"
        onChange={({ nativeEvent }) => setEvents((earlier) => [...earlier, JSON.stringify(nativeEvent)])}
      />
      <ScrollView role="log" style={styles.log}>
        {events.map((event, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: lines are only ever added at the end
          <Text key={index} selectable style={styles.line}>
            {event}
          </Text>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * A ScrollView grows by default, so `flexGrow: 0` is what holds the log at a height of 120.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  hint: { padding: 24 },
  log: { flexGrow: 0, height: 120, backgroundColor: '#F2F2F7', padding: 8 },
  line: { fontFamily: 'monospace', fontSize: 12 },
});
