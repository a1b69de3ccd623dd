import { documentOperations } from './bridge/documentOperations';
import { engineOperations } from './bridge/engineOperations';
import { markOperations } from './bridge/markOperations';
import { stampOperations } from './bridge/stampOperations';
import { viewerOperations } from './bridge/viewerOperations';
import { mountChrome } from './chrome/Chrome';
import { createViewer } from './createViewer';
import { followEvents } from './followEvents';
import { listenToKeys } from './keys';
import { addStyles } from './theme';
import { signatureTool } from './tools/ToolBox';
import { enableZoomGestures } from './view/zoomGestures';

const root = document.getElementById('viewer') as HTMLElement;
const viewer = createViewer();
const { bridge, engine, forms, placing, signatures, tools } = viewer;

followEvents(viewer);
enableZoomGestures(viewer.viewport);
listenToKeys(viewer);
// A page that is kept ready must not disturb what is on the screen meanwhile: it draws itself once it is used.
const stopWaiting = bridge.properties.watch(() => {
  stopWaiting();
  addStyles();
  mountChrome(root, viewer);
});

bridge.listen({
  ...engineOperations(engine),
  ...documentOperations({ ...viewer, root }),
  ...markOperations({
    ...viewer,
    onFirstImport: () => placing.migrate(),
    setFields: (values) => void forms.take(values),
    resetFields: (names) => forms.reset(names),
  }),
  ...stampOperations({
    ...viewer,
    selectSignatureTool() {
      tools.choose(signatureTool);
      signatures.open();
    },
  }),
  ...viewerOperations(viewer),
});
