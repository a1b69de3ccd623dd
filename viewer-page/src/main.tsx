/*
 * Builds the viewer from its parts and wires them together in top-level code that runs once, from
 * top to bottom. Parts get each other as constructor arguments or, where they are declared later
 * or need each other, through functions that look them up when called. Signals for the document,
 * tool, toolbar and panel then drive the clearing, loading and redrawing. All parts share one
 * store, one history and one `pages` signal. The interface waits for the first change of the
 * bridge's properties, and the app's operations are registered last.
 */
import { EngineMarks } from './annotations/EngineMarks';
import { FirstImport } from './annotations/FirstImport';
import { History } from './annotations/History';
import { ImportedMarks } from './annotations/ImportedMarks';
import { MarkEditor } from './annotations/MarkEditor';
import { type Mark, MarkStore } from './annotations/MarkStore';
import { Bookmarks } from './bookmarks/Bookmarks';
import { AppBridge } from './bridge/AppBridge';
import { documentOperations } from './bridge/documentOperations';
import { engineOperations } from './bridge/engineOperations';
import { markOperations } from './bridge/markOperations';
import { stampOperations } from './bridge/stampOperations';
import { viewerOperations } from './bridge/viewerOperations';
import { mountChrome } from './chrome/Chrome';
import { Panels } from './chrome/Panels';
import { Toolbars } from './chrome/Toolbars';
import { DocumentReader } from './DocumentReader';
import { OpenDocument } from './document/OpenDocument';
import { EngineClient } from './engine/EngineClient';
import { FormFields } from './forms/FormFields';
import { listenToKeys } from './keys';
import { Notices } from './Notices';
import { PageTools } from './pages/PageTools';
import type { PickSource } from './pickFile';
import { Rights } from './Rights';
import { Redaction } from './redaction/Redaction';
import { Signal } from './Signal';
import { MarkSelection } from './selection/MarkSelection';
import { TextSelection } from './selection/TextSelection';
import { Signatures } from './stamps/Signatures';
import { StampPictures } from './stamps/StampPictures';
import { StampPlacing } from './stamps/StampPlacing';
import { PageTexts } from './text/PageTexts';
import { TextSearch } from './text/TextSearch';
import { addStyles } from './theme';
import { makeTools } from './tools/makeTools';
import { TextEditing } from './tools/TextEditing';
import { signatureTool, ToolBox } from './tools/ToolBox';
import { PageLayers } from './view/PageLayers';
import { drawWithLessMemory, PageView } from './view/PageView';
import { PointerInput } from './view/PointerInput';
import { Viewport } from './view/Viewport';
import { enableZoomGestures } from './view/zoomGestures';

const root = document.getElementById('viewer') as HTMLElement;

const engine = new EngineClient();
const bridge = new AppBridge();
const rights = new Rights(bridge);
const toolbars = new Toolbars(bridge);
const openDocument = new OpenDocument(engine, bridge);
const { pages } = openDocument;
const syncStatus = new Signal<'progressing' | 'success' | 'none'>('none');

const store = new MarkStore(pages);
const history = new History();
const imported = new ImportedMarks(store);
const editor = new MarkEditor(bridge, store, history, imported, rights);
const firstImport = new FirstImport();
const notices = new Notices();
/**
 * The first callback names `layers`, which is declared below. It must not run during construction,
 * because reading a constant before its declaration throws.
 */
const stampPictures = new StampPictures(
  store,
  (name) => layers.refresh(name),
  () => notices.show('A picture could not be fetched and is missing in the saved file'),
);
const layers: PageLayers = new PageLayers(store, (mark) => stampPictures.source(mark));
const engineMarks = new EngineMarks(engine, openDocument, store, (pageKey) => layers.redraw(pageKey));

/**
 * Creates the view of one page when the viewport asks for it. It uses `forms`, `marks`, `search`
 * and others that are declared further down, so the first page may only be set after they exist.
 */
const viewport = new Viewport((page, index) => {
  const view = new PageView(engine, page, () => openDocument.noticePainted());
  layers.add(view);
  forms.prepare(page.key, index);
  // The page's element has to be in place before anything is laid over it.
  queueMicrotask(() => {
    marks.remount(page.key);
    textSelection.remount(page.key);
    search.remount(page.key);
    redaction.remount(page.key);
  });
  return view;
});
const texts = new PageTexts(engine);
/**
 * Pages are found by key because their positions shift when others are added or removed. The
 * result is -1 once the page is gone, which callers have to check.
 */
const indexOfPage = (pageKey: number) => pages.value.findIndex(({ key }) => key === pageKey);
const forms = new FormFields(engine, bridge, rights, history, layers, indexOfPage);
const search = new TextSearch(engine, viewport, layers, () => pages.value);
const marks = new MarkSelection(viewport, layers, store, editor);
const textSelection = new TextSelection(texts, layers, (event, index) => pointers.handAt(event, index).point);
const textEditing = new TextEditing(viewport, layers, store, editor);
const placing = new StampPlacing(bridge, store, editor, stampPictures);
const signatures = new Signatures(bridge, rights);
const findPicture = (mark: Mark) => stampPictures.forFile(mark);
/**
 * Redaction and `saveFile` get this same function and `findPicture`, so both use the same rule for
 * unfinished marks and the same pictures.
 */
const isLeftOut = (mark: Mark) => editor.isUnfinished(mark);
const redaction: Redaction = new Redaction({
  bridge,
  engine,
  store,
  editor,
  engineMarks,
  forms,
  history,
  layers,
  // Wrapped in a function because `endOpenEdits` is a constant assigned further down. Passing it
  // directly would throw at startup.
  endOpenEdits: () => endOpenEdits(),
  findPicture,
  isLeftOut,
  // Texts, fields and links that were read before the redaction may no longer match the file, so
  // they are dropped before all layers are redrawn.
  onRedacted() {
    texts.clear();
    forms.forget();
    reader.forgetLinks();
    layers.redrawAll();
  },
});
toolbars.mayLeave = (leave) => redaction.mayLeave(leave);
const pictureRequest = new Signal<((source: PickSource) => void) | undefined>(undefined);
/**
 * The type is written out because the initializer refers to `tools` itself, which TypeScript can't
 * infer.
 */
const tools: ToolBox = new ToolBox(
  bridge,
  rights,
  makeTools({
    store,
    editor,
    layers,
    texts,
    textEditing,
    redaction,
    placing,
    signatures,
    notices,
    request: pictureRequest,
    // Looked up at each call, since `tools` doesn't exist yet while its tools are being made.
    style: () => tools.style,
    onDrawing: (isDrawing) => {
      tools.isDrawing.value = isDrawing;
    },
  }),
);
const bookmarks = new Bookmarks(bridge, openDocument, rights);
const panels = new Panels();
const reader = new DocumentReader({
  bridge,
  engine,
  store,
  editor,
  viewport,
  marks,
  text: textSelection,
  forms,
  redaction,
  canSelect: () => firstImport.canSelect(),
});
const pointers: PointerInput = new PointerInput(viewport, {
  getPages: () => pages.value,
  getTool: (pointerType) => tools.forPointer(pointerType),
  reader,
});

/** Typed text, a half-filled field and a half-drawn shape are done before anything else happens. */
const endOpenEdits = () => {
  textEditing.finish();
  // If the value differs and the page still exists, it is added to the history, sent to the engine
  // and emitted before this call returns.
  forms.leave();
  tools.finish();
};

const openNote = (name: string) => {
  endOpenEdits();
  bridge.emit('onAnnotationMenuPress', { annotationMenu: 'note', annotations: [{ id: name }] });
};
marks.onSecondTap = () => {
  // Taken before the selection is cleared, because its name is still needed to begin editing. A
  // "text" mark opens its note and then stops at the "freetext" check.
  const { mark } = marks;
  if (mark?.element.name === 'text') openNote(mark.name);
  if (mark?.element.name !== 'freetext' || !editor.mayChange(mark)) return;
  marks.select(undefined);
  textEditing.beginChange(mark.name);
};
// Fields that were changed since are skipped: if this user sets a field to "A" and another user
// then sets it to "B", undo leaves "B" in place and `replay` returns false when no other field is
// left.
editor.undoFields = (changes, isRedo) => forms.replay(changes, isRedo);

// Selections, loaded texts, fields and links belong to the file being replaced. The history has to
// go together with the store, or undo would apply changes of the old file to the new one.
openDocument.generation.watch(() => {
  marks.select(undefined);
  textSelection.clear();
  redaction.clear();
  viewport.clear();
  texts.clear();
  forms.forget();
  forms.forgetValues();
  reader.forgetLinks();
  pageTools.forget();
  history.clear();
  store.clear();
});
openDocument.state.watch((state) => {
  if (state !== 'open') return;
  viewport.setPages(pages.value);
  // Not awaited, so the pages are set without waiting for the marks. A failure is dropped here and
  // doesn't keep `fileOpened` from running.
  void engineMarks.load().catch(() => undefined);
  firstImport.fileOpened();
});
tools.current.watch((tool) => {
  marks.select(undefined);
  textSelection.clear();
  if (tool === signatureTool) signatures.open();
  else signatures.forget();
});
/** With a tool in hand the finger draws, and only two fingers scroll. */
const followTool = () =>
  viewport.element.classList.toggle('has-tool', tools.current.value !== undefined && bridge.drawsWithFinger.value);
tools.current.watch(followTool);
bridge.drawsWithFinger.watch(followTool);
toolbars.current.watch(({ items }) => {
  if (tools.current.value && !items.includes(tools.current.value)) tools.choose(undefined);
});

const saveFile = async () => {
  // What is being typed into a field exists only in its HTML control until the edit ends, so
  // saving first would miss it.
  endOpenEdits();
  return engineMarks.saveFile(findPicture, isLeftOut);
};
const pageTools = new PageTools({
  bridge,
  engine,
  document: openDocument,
  store,
  editor,
  engineMarks,
  bookmarks,
  rights,
  notices,
  saveFile,
  onPagesChanged() {
    // This drops only the loaded fields. The values set so far stay, and `prepare` shows them
    // again when the fields are next read.
    forms.forget();
    reader.forgetLinks();
    textSelection.clear();
    search.stop();
    // Before the document is open, the pages aren't passed on here. The watcher of its state does
    // that once it opens.
    if (openDocument.state.value === 'open') viewport.setPages(pages.value);
  },
});
// The steps are read when the callback runs, because the properties may change after startup.
openDocument.beforeFirstPage(() => pageTools.replay(bridge.properties.value.manipulationSteps));
let lastPanel = panels.current.value;
panels.current.watch((panel) => {
  // Runs on any change away from "pages", whichever panel comes next.
  if (lastPanel === 'pages') void pageTools.finish();
  lastPanel = panel;
});

engine.onRestart = async () => {
  bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'engine restarted' });
  bridge.emit('onTrackingEvents', { eventName: 'modalConfirmation', eventInfo: 'onTrackMemLow' });
  notices.show('This document needs a lot of memory. Its pages may look less sharp.');
  drawWithLessMemory();
  // Without an open document there is nothing to bring back, but the notice and the drawing with
  // less memory still apply.
  if (openDocument.state.value !== 'open') return;
  const before = pages.value;
  const after = await pageTools.catchUp(await openDocument.reopen());
  // The old and new lists are matched by index, so both must have the same order. That is why
  // `catchUp` has to finish first. With old keys 1, 2 and new keys 5, 6, the map is 1 to 5 and 2
  // to 6.
  store.rekey(new Map(before.map(({ key }, index) => [key, after[index]?.key ?? key])));
  pages.value = after;
  await engineMarks.restore();
  // The field values are sent to the engine again before the redraw, or the pages would be drawn
  // without them.
  await forms.restore();
  viewport.setPages(after);
  layers.redrawAll();
};

enableZoomGestures(viewport);
listenToKeys({ editor, marks, tools, panels, rights });
// A page that is kept ready must not disturb what is on the screen meanwhile: it draws itself once it is used.
const stopWaiting = bridge.properties.watch(() => {
  stopWaiting();
  addStyles();
  mountChrome(root, {
    bridge,
    engine,
    document: openDocument,
    rights,
    toolbars,
    tools,
    history,
    viewport,
    store,
    editor,
    marks,
    text: textSelection,
    textEditing,
    search,
    bookmarks,
    panels,
    syncStatus,
    signatures,
    pictureRequest,
    notices,
    pageTools,
    endOpenEdits,
    stampSource: (mark) => stampPictures.source(mark),
    openNote,
    onBack: () => {
      // Ends open edits before redaction is asked, so that it decides on the finished state. If it
      // returns false, nothing is emitted here, but it has received `leave` and can call it later.
      endOpenEdits();
      const leave = () => bridge.emit('onLeadingNavButtonPressed', {});
      if (redaction.mayLeave(leave)) leave();
    },
    redaction,
  });
});

// Comes last, when every constant above is set, so an operation that is called at once finds all
// the parts it needs.
bridge.listen({
  ...engineOperations(engine),
  ...documentOperations({
    engine,
    document: openDocument,
    toolbars,
    syncStatus,
    root,
    saveFile,
  }),
  ...markOperations({
    bridge,
    store,
    editor,
    history,
    imported,
    engineMarks,
    firstImport,
    onFirstImport: () => placing.migrate(),
    setFields: (values) => void forms.take(values),
    selection: marks,
  }),
  ...stampOperations({
    store,
    pictures: stampPictures,
    placing,
    signatures,
    selectSignatureTool() {
      tools.choose(signatureTool);
      signatures.open();
    },
  }),
  ...viewerOperations({
    bridge,
    rights,
    toolbars,
    tools,
    panels,
    marks,
    text: textSelection,
    redaction,
    pageTools,
    bookmarks,
    endOpenEdits,
  }),
});
