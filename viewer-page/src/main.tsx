import { AppBridge } from './bridge/AppBridge';
import { engineOperations } from './bridge/engineOperations';
import { EngineClient } from './engine/EngineClient';
import styles from './styles.css';
import { PageView } from './view/PageView';
import { Viewport } from './view/Viewport';
import { enableZoomGestures } from './view/zoomGestures';

const style = document.createElement('style');
style.textContent = styles;
document.head.append(style);

const engine = new EngineClient();
const viewport = new Viewport((page, index) => new PageView(engine, page, index, () => {}));
enableZoomGestures(viewport);
document.getElementById('viewer')?.append(viewport.element);

const bridge = new AppBridge();
bridge.listen({ ...engineOperations(engine) });
