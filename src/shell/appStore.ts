import { socketListeners } from '@/services/socketListeners';
import { setStoreAccess } from '@/services/storeAccess';
import { createAppStore } from '@/state/createAppStore';
import { setCurrentScreenReader } from '@/state/navigation/navigationService';
import { createRootWorker } from '@/state/rootWorker';
import { workers } from './workers';

/** Only the shell holds the store; what lies below it is handed what it needs here, before the first drawing. */
export const { store, persistor } = createAppStore(createRootWorker(workers), [socketListeners]);

setStoreAccess(store);
setCurrentScreenReader(() => store.getState().app.currentScreen);
