/*
 * Starts the viewer page: it creates the viewer, connects events, gestures and keys, and registers
 * the operations that the app can call through the bridge. The interface itself is mounted later,
 * when the bridge's properties first change.
 */
import { annotationOperations } from './bridge/annotationOperations';
import { chromeOperations } from './bridge/chromeOperations';
import { commandOperations } from './bridge/commandOperations';
import { engineOperations } from './bridge/engineOperations';
import { fileOperations } from './bridge/fileOperations';
import { stampOperations } from './bridge/stampOperations';
import { mountChrome } from './chrome/Chrome';
import { connectEvents } from './connectEvents';
import { createViewer } from './createViewer';
import { listenToKeys } from './keys';
import { restoreFocus } from './restoreFocus';
import { addStyles } from './theme';
import { PalmRejection } from './view/PalmRejection';
import { enableZoomGestures } from './view/zoomGestures';

const root = document.getElementById('viewer') as HTMLElement;
const viewer = createViewer();
const { bridge } = viewer;

connectEvents(viewer);
enableZoomGestures(viewer.viewport, new PalmRejection(viewer.viewport.element));
listenToKeys(viewer);
restoreFocus();
// The app preloads a viewer in the background. Rendering its UI before it is used would slow down the screen.
const stopWaiting = bridge.properties.watch(() => {
  // Unsubscribing makes this a one-time step, so later property changes can't mount the interface
  // again. `watch` must have returned before the first call, since `stopWaiting` isn't set until
  // then.
  stopWaiting();
  addStyles();
  mountChrome(root, viewer);
});

bridge.listen({
  ...engineOperations(viewer.engine),
  ...fileOperations(viewer),
  ...commandOperations(viewer),
  ...annotationOperations(viewer),
  ...stampOperations(viewer),
  ...chromeOperations({ ...viewer, root }),
});
