import { onAppStateChange } from '@/platform/appState';
import { serviceClock } from '@/platform/basics/serviceClock';
import { socket } from '@/services/socket/socketClient';
import { socketListeners } from '@/services/socket/socketListeners';
import { setStoreAccess } from '@/services/storeAccess';
import { blankCredentials, LogRocketService } from '@/services/tracking/sessionReplay';
import { createAppStore } from '@/state/createAppStore';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { setCurrentScreenReader } from '@/state/navigation/navigationService';
import type { RootState } from '@/state/rootReducer';
import { createRootSaga } from '@/state/rootSaga';
import { AppStateStatus } from '@/ui/useAppStateChange';
import { sagas } from './sagas';

/** Undefined in production. */
const sessionReplay = LogRocketService.reduxMiddleware({
  stateSanitizer: (state) => ({ ...(state as RootState).app }),
  actionSanitizer: blankCredentials,
});

/** Don't import the store in other folders. They get access to it below, before the first render. */
export const { store, persistor } = createAppStore(createRootSaga(sagas), [
  socketListeners,
  ...(sessionReplay ? [sessionReplay] : []),
]);

setStoreAccess(store);
setCurrentScreenReader(() => store.getState().app.currentScreen);
// Files can be annotated offline, before the service tells the time.
serviceClock.difference = Number(LocalStorageService.getString(StorageKey.clockDifference)) || 0;
serviceClock.onChange(() => LocalStorageService.save(StorageKey.clockDifference, String(serviceClock.difference)));
// Signed-out users also get live updates of shared documents. Signing in replaces this connection.
socket.startConnectionWithQuery();
// Slices are saved with a delay. Save them at once if the user leaves the app, so that a new session isn't lost.
onAppStateChange((state) => {
  if (state !== AppStateStatus.active) persistor.flush();
});
