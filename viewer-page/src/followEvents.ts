/*
 * Subscribes to the viewer's signals and to the engine's restart hook, so that its parts stay in
 * step. When the document generation changes, whatever was tied to the previous file is emptied,
 * and the open state then fills the viewport and loads the marks. Tool, toolbar and panel changes
 * end what depended on the earlier choice. After a restart the same document is reopened, and its
 * keys, marks and field values are put back before the pages are redrawn.
 */
import type { Viewer } from './createViewer';
import { signatureTool } from './tools/ToolBox';
import { drawWithLessMemory } from './view/PageView';

/** What follows when something happens: a file opens, a tool is taken, a panel closes, the engine breaks down. */
export function followEvents(viewer: Viewer) {
  const {
    engine,
    bridge,
    toolbars,
    document,
    store,
    history,
    imported,
    firstImport,
    notices,
    layers,
    engineMarks,
    viewport,
    texts,
    forms,
    marks,
    text,
    signatures,
    redaction,
    tools,
    panels,
    pictures,
    reader,
    pageTools,
  } = viewer;
  document.generation.watch(() => {
    imported.carryOver();
    marks.select(undefined);
    text.clear();
    redaction.clear();
    viewport.clear();
    texts.clear();
    forms.forget();
    forms.forgetValues();
    reader.forgetLinks();
    pageTools.forget();
    history.clear();
    engineMarks.withoutEngine(() => store.clear());
    pictures.clear();
  });
  document.state.watch((state) => {
    if (state !== 'open') return;
    viewport.setPages(document.pages.value);
    // A failed load is swallowed, so `bringBack` runs either way, but not before loading has
    // settled.
    void engineMarks
      .load()
      .catch(() => undefined)
      .then(() => imported.bringBack());
    firstImport.fileOpened();
  });
  tools.current.watch((tool) => {
    marks.select(undefined);
    text.clear();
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

  document.beforeFirstPage(() => pageTools.replay(bridge.properties.value.manipulationSteps));
  let lastPanel = panels.current.value;
  panels.current.watch((panel) => {
    // `lastPanel` still holds the panel being left here, so it must be updated after this check.
    if (lastPanel === 'pages') void pageTools.finish();
    lastPanel = panel;
  });

  engine.onRestart = async () => {
    bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'engine restarted' });
    bridge.emit('onTrackingEvents', { eventName: 'modalConfirmation', eventInfo: 'onTrackMemLow' });
    notices.show('This document needs a lot of memory. Its pages may look less sharp.');
    drawWithLessMemory();
    if (document.state.value !== 'open') return;
    const before = document.pages.value;
    const after = await pageTools.catchUp(await document.reopen());
    // Pages are paired by position: if the page at index 2 had key 7 and now has key 12, 7 maps to
    // 12. A page without a counterpart maps to itself.
    store.rekey(new Map(before.map(({ key }, index) => [key, after[index]?.key ?? key])));
    document.pages.value = after;
    await engineMarks.restore();
    await forms.restore();
    viewport.setPages(after);
    layers.redrawAll();
  };
}
