import { EngineMarks } from './annotations/EngineMarks';
import { FirstImport } from './annotations/FirstImport';
import { History } from './annotations/History';
import { ImportedMarks } from './annotations/ImportedMarks';
import { MarkEditor } from './annotations/MarkEditor';
import { type Mark, MarkStore } from './annotations/MarkStore';
import { isPictured } from './annotations/markKinds';
import type { XfdfElement } from './annotations/XfdfElement';
import { Bookmarks } from './bookmarks/Bookmarks';
import { AppBridge } from './bridge/AppBridge';
import { Panels } from './chrome/Panels';
import { SpokenPages } from './chrome/SpokenPages';
import { Toolbars } from './chrome/Toolbars';
import { DocumentReader } from './DocumentReader';
import { OpenDocument } from './document/OpenDocument';
import { EngineClient } from './engine/EngineClient';
import { FormFields } from './forms/FormFields';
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
import { makeTools } from './tools/makeTools';
import { TextEditing } from './tools/TextEditing';
import { ToolBox } from './tools/ToolBox';
import { PageLayers } from './view/PageLayers';
import { PageView } from './view/PageView';
import { PointerInput } from './view/PointerInput';
import { Viewport } from './view/Viewport';

/** Everything that makes up the viewer, each part with those that it needs. */
export function createViewer() {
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
  const stampPictures = new StampPictures(
    store,
    engine,
    () => bridge.properties.value.document ?? '',
    (name) => layers.refresh(name),
    () => notices.show('A picture could not be fetched and is missing in the saved file'),
  );
  const layers: PageLayers = new PageLayers(store, (mark) => stampPictures.source(mark));
  const engineMarks = new EngineMarks(engine, openDocument, store, (pageKey) => layers.redraw(pageKey));

  const viewport = new Viewport((page) => {
    const view = new PageView(engine, page, (isFinished) => openDocument.noticePainted(isFinished));
    layers.add(view);
    spoken.add(view, (act) => view.onUnmount(act));
    void openDocument.painted().then(() => forms.prepare(page.key, indexOfPage(page.key)));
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
  const indexOfPage = (pageKey: number) => pages.value.findIndex(({ key }) => key === pageKey);
  const forms = new FormFields(engine, bridge, rights, history, layers, indexOfPage);
  const spoken = new SpokenPages(texts, forms, indexOfPage);
  const search = new TextSearch(engine, viewport, layers, () => pages.value);
  const marks = new MarkSelection(viewport, layers, store, editor);
  const textSelection = new TextSelection(texts, layers, (event, index) => pointers.handAt(event, index).point);
  const textEditing = new TextEditing(viewport, layers, store, editor);
  const placing = new StampPlacing(bridge, store, editor, stampPictures);
  editor.onFirstChange = (mark) => void placing.adopt(mark);
  const signatures = new Signatures(bridge, rights);
  const findPicture = (mark: Mark) => stampPictures.forFile(mark);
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
    endOpenEdits: () => endOpenEdits(),
    findPicture,
    isLeftOut,
    onRedacted() {
      texts.clear();
      forms.forget();
      reader.forgetLinks();
      spoken.refresh();
      layers.redrawAll();
    },
  });
  toolbars.mayLeave = (leave) => redaction.mayLeave(leave);
  const pictureRequest = new Signal<((source: PickSource) => void) | undefined>(undefined);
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
    forms.leave();
    tools.finish();
  };

  const openNote = (name: string) => {
    endOpenEdits();
    bridge.emit('onAnnotationMenuPress', { annotationMenu: 'note', annotations: [{ id: name }] });
  };
  marks.onSecondTap = () => {
    const { mark } = marks;
    if (mark?.element.name === 'text') openNote(mark.name);
    if (mark?.element.name !== 'freetext' || isPictured(mark.element) || !editor.mayChange(mark)) return;
    marks.select(undefined);
    textEditing.beginChange(mark.name);
  };
  editor.undoFields = (changes, isRedo) => forms.replay(changes, isRedo);

  const saveFile = async () => {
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
      forms.forget();
      reader.forgetLinks();
      textSelection.clear();
      search.stop();
      spoken.refresh();
      if (openDocument.state.value === 'open') viewport.setPages(pages.value);
    },
  });

  const onBack = () => {
    endOpenEdits();
    const leave = () => bridge.emit('onLeadingNavButtonPressed', {});
    if (redaction.mayLeave(leave)) leave();
  };

  return {
    engine,
    bridge,
    rights,
    toolbars,
    document: openDocument,
    syncStatus,
    store,
    history,
    imported,
    editor,
    firstImport,
    notices,
    pictures: stampPictures,
    layers,
    engineMarks,
    viewport,
    texts,
    forms,
    search,
    marks,
    text: textSelection,
    textEditing,
    placing,
    signatures,
    redaction,
    pictureRequest,
    tools,
    bookmarks,
    panels,
    reader,
    pageTools,
    endOpenEdits,
    openNote,
    saveFile,
    onBack,
    stampSource: (mark: XfdfElement) => stampPictures.source(mark),
  };
}

export type Viewer = ReturnType<typeof createViewer>;
