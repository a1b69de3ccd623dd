import { AppBridge } from './bridge/AppBridge';
import { documentOperations } from './bridge/documentOperations';
import { engineOperations } from './bridge/engineOperations';
import { mountChrome } from './chrome/Chrome';
import { Toolbars } from './chrome/Toolbars';
import { OpenDocument } from './document/OpenDocument';
import { EngineClient } from './engine/EngineClient';
import { Rights } from './Rights';
import { Signal } from './Signal';
import { addStyles } from './theme';
import { PageView } from './view/PageView';
import { Viewport } from './view/Viewport';
import { enableZoomGestures } from './view/zoomGestures';

addStyles();
const root = document.getElementById('viewer') as HTMLElement;

const engine = new EngineClient();
const bridge = new AppBridge();
const rights = new Rights(bridge);
const toolbars = new Toolbars(bridge);
const openDocument = new OpenDocument(engine, bridge);
const viewport = new Viewport((page, index) => new PageView(engine, page, index, () => openDocument.noticePainted()));
const syncStatus = new Signal<'progressing' | 'success' | 'none'>('none');

openDocument.generation.watch(() => viewport.clear());
openDocument.state.watch((state) => {
  if (state === 'open') viewport.setPages(openDocument.pages.value);
});

root.append(viewport.element);
enableZoomGestures(viewport);
mountChrome(root, { bridge, document: openDocument, rights, toolbars, viewport, syncStatus });

bridge.listen({
  ...engineOperations(engine),
  ...documentOperations({ engine, document: openDocument, toolbars, syncStatus, root }),
});
