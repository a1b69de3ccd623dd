/*
 * Builds the viewer in layers: the core, annotations, pages, input and finally actions. Each
 * function takes the objects of earlier layers and returns its own, and `createViewer` merges them
 * into one flat object. The order follows from the constructors, which need their dependencies at
 * once. The layers share the same engine, document and store, and the queue that opens files is
 * also handed to `EngineAnnotations`.
 */
import { SerialQueue } from '@/platform/basics/serialQueue';
import type { SyncStatus } from '@/viewer-bridge/document-view/messages';
import { AnnotationEditor } from './annotations/AnnotationEditor';
import { AnnotationImporter } from './annotations/AnnotationImporter';
import { AnnotationStore } from './annotations/AnnotationStore';
import { EngineAnnotations } from './annotations/EngineAnnotations';
import { FirstImport } from './annotations/FirstImport';
import { History } from './annotations/History';
import { Bookmarks } from './bookmarks/Bookmarks';
import { AppBridge } from './bridge/AppBridge';
import { AccessiblePages } from './chrome/AccessiblePages';
import { Panels } from './chrome/Panels';
import { Toolbars } from './chrome/Toolbars';
import { DocumentReader } from './DocumentReader';
import { OpenDocument } from './document/OpenDocument';
import { EngineClient } from './engine/EngineClient';
import { FormFields } from './forms/FormFields';
import { Permissions } from './Permissions';
import { PageTools } from './pages/PageTools';
import type { ImageRequest } from './pickFile';
import { Redaction } from './redaction/Redaction';
import { Signal } from './Signal';
import { AnnotationSelection } from './selection/AnnotationSelection';
import { TextSelection } from './selection/TextSelection';
import { Signatures } from './stamps/Signatures';
import { StampImages } from './stamps/StampImages';
import { StampPlacer } from './stamps/StampPlacer';
import { Toasts } from './Toasts';
import { PageTexts } from './text/PageTexts';
import { TextSearch } from './text/TextSearch';
import { TextEditing } from './tools/TextEditing';
import { ToolBox } from './tools/ToolBox';
import { PageLayers } from './view/PageLayers';
import { PageView } from './view/PageView';
import { PointerInput } from './view/PointerInput';
import { Viewport } from './view/Viewport';

function createCore() {
  const bridge = new AppBridge();
  const engine = new EngineClient();
  // Serializes everything that relies on page indexes: page changes, incoming annotations and saving. Rendering
  // identifies pages by key and never waits.
  const queue = new SerialQueue();
  // Watches the bridge's properties from its constructor on. The state becomes 'open' after an
  // asynchronous read at the earliest, so `connectEvents` still catches the first file if it is
  // called without awaiting anything in between.
  const document = new OpenDocument(engine, bridge, queue);
  return { bridge, engine, queue, document, permissions: new Permissions(bridge), toasts: new Toasts() };
}

type Core = ReturnType<typeof createCore>;

function createAnnotations({ bridge, engine, document, permissions, toasts }: Core) {
  // Receives the signal and not its current value, because the list of pages is replaced whenever
  // a file opens.
  const store = new AnnotationStore(document.pages);
  const history = new History();
  const importer = new AnnotationImporter(store);
  // Comes before `StampPlacer`, which takes the editor. The editor's own calls to the stamp placer
  // go through callbacks that `connectAnnotations` sets.
  const editor = new AnnotationEditor(bridge, store, history, importer, permissions);
  const stampImages = new StampImages(store, engine, bridge, toasts);
  const stampPlacer = new StampPlacer(bridge, store, editor, stampImages);
  const signatures = new Signatures(bridge, permissions);
  return { store, history, importer, firstImport: new FirstImport(), editor, stampImages, stampPlacer, signatures };
}

type Annotations = ReturnType<typeof createAnnotations>;

function createPages({ bridge, engine, queue, document, permissions }: Core, annotations: Annotations) {
  const { store, history, editor, stampImages } = annotations;
  const layers = new PageLayers(store, stampImages);
  const viewport = new Viewport((page) => {
    // The first paint of an open document triggers `onDocumentLoaded`, even if `isFinished` is
    // false. Only a finished one lets `whenPainted` resolve before its timeout.
    const view = new PageView(engine, page, (isFinished) => document.onPagePainted(isFinished));
    layers.add(view);
    return view;
  });
  const texts = new PageTexts(engine);
  const forms = new FormFields(engine, bridge, permissions, history, layers, document);
  return {
    layers,
    viewport,
    texts,
    forms,
    engineAnnotations: new EngineAnnotations(engine, document, queue, store, editor, stampImages, layers),
    accessiblePages: new AccessiblePages(texts, forms, document, layers),
    annotationSelection: new AnnotationSelection(viewport, layers, store, editor),
    textSelection: new TextSelection(texts, layers, viewport),
    search: new TextSearch(engine, viewport, layers, document),
    textEditing: new TextEditing(viewport, layers, store, editor, bridge),
  };
}

type Pages = ReturnType<typeof createPages>;

function createInput(parts: Core & Annotations & Pages) {
  const { bridge, permissions, firstImport, viewport } = parts;
  const imageRequest: ImageRequest = new Signal<ImageRequest['value']>(undefined);
  const redaction = new Redaction(parts);
  const tools = new ToolBox(bridge, permissions, { ...parts, redaction, imageRequest });
  // `canSelect` is a function, so that the reader gets the answer of the moment and not the one
  // from creation.
  const reader = new DocumentReader({ ...parts, redaction, canSelect: () => firstImport.canSelect() });
  const pointers = new PointerInput(viewport, {
    // Not a plain getter: if the pointer has a tool, asking for it clears both selections. Without
    // a tool they stay.
    getTool(pointerType) {
      const tool = tools.forPointer(pointerType);
      // A pen may draw after a finger, or a hand that rests on the screen, has selected something.
      if (tool) {
        parts.annotationSelection.select(undefined);
        parts.textSelection.clear();
      }
      return tool;
    },
    reader,
  });
  return { imageRequest, redaction, tools, reader, pointers };
}

type Input = ReturnType<typeof createInput>;

function createActions({ bridge, engineAnnotations, forms, textEditing, tools }: Core & Pages & Input) {
  /** Finishes text, form fields and shapes that the user is still editing, so that they aren't lost. */
  const endOpenEdits = () => {
    // The callers don't check whether anything is being edited, so each of these steps must cope
    // with having nothing to finish.
    textEditing.finish();
    forms.leave();
    tools.finish();
  };
  return {
    endOpenEdits,
    /** Calls `use` before any further page change can happen, so page numbers in the file are still valid. */
    saveFile<T>(use: (bytes: ArrayBuffer) => T): Promise<T> {
      endOpenEdits();
      // The edits are finished before the file is written, so that they are part of it. `use` runs
      // inside the exclusive section; if it returns a promise, the section's result waits for that
      // as well.
      return engineAnnotations.runExclusive(async () => use(await engineAnnotations.saveFile()));
    },
    openNote(name: string) {
      endOpenEdits();
      bridge.emit('onAnnotationMenuPress', { annotationMenu: 'note', annotations: [{ id: name }] });
    },
  };
}

/** Returns the handler of the back button. It saves page changes before the viewer closes. */
function createLeaving({ bridge, redaction }: Core & Input, endOpenEdits: () => void, pageTools: PageTools) {
  // While `store` is pending, a second press of the back button does nothing, so the app gets one
  // event for both. The flag is cleared afterwards, so that a later press works again.
  let isLeaving = false;
  const leave = async () => {
    if (isLeaving) return;
    isLeaving = true;
    await pageTools.store();
    isLeaving = false;
    bridge.emit('onLeadingNavButtonPressed', {});
  };
  return () => {
    endOpenEdits();
    // If the answer is false, the viewer stays for now. Redaction has received `leave` and can
    // call it later.
    if (redaction.confirmLeave(leave)) void leave();
  };
}

/**
 * Creates all parts of the viewer, each from the ones before. `connectEvents` adds the links in the other direction.
 */
export function createViewer() {
  const core = createCore();
  const annotations = createAnnotations(core);
  const pages = createPages(core, annotations);
  const input = createInput({ ...core, ...annotations, ...pages });
  // Names must be unique across the layers, because a later part would silently replace an earlier
  // one of the same name.
  const parts = { ...core, ...annotations, ...pages, ...input };
  const actions = createActions(parts);
  const { bridge, document, permissions } = core;
  const bookmarks = new Bookmarks(bridge, document, permissions);
  // Needs the actions and the bookmarks, and is needed by the back button in turn, so it is
  // created between them.
  const pageTools = new PageTools({ ...parts, ...actions, bookmarks });
  return {
    ...parts,
    ...actions,
    bookmarks,
    pageTools,
    onBack: createLeaving(parts, actions.endOpenEdits, pageTools),
    toolbars: new Toolbars(bridge),
    panels: new Panels(),
    syncStatus: new Signal<SyncStatus>('none'),
  };
}

/**
 * Derived from the returned object, so a part added there is available to `connectEvents` without
 * a separate declaration.
 */
export type Viewer = ReturnType<typeof createViewer>;
