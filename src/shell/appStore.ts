import { onAppStateChange } from '@/platform/appState';
import { blankCredentials, LogRocketService } from '@/services/sessionReplay';
import { socket } from '@/services/socketClient';
import { socketListeners } from '@/services/socketListeners';
import { setStoreAccess } from '@/services/storeAccess';
import { createAppStore } from '@/state/createAppStore';
import { setCurrentScreenReader } from '@/state/navigation/navigationService';
import type { RootState } from '@/state/rootReducer';
import { createRootSaga } from '@/state/rootSaga';
import { AppStateStatus } from '@/ui/useAppStateChange';
import { sagas } from './sagas';

/** None in production builds. */
const sessionReplay = LogRocketService.reduxMiddleware({
  stateSanitizer: (state) => ({ ...(state as RootState).app }),
  actionSanitizer: blankCredentials,
});

/** Only the shell holds the store; what lies below it is handed what it needs here, before the first drawing. */
export const { store, persistor } = createAppStore(createRootSaga(sagas), [
  socketListeners,
  ...(sessionReplay ? [sessionReplay] : []),
]);

setStoreAccess(store);
setCurrentScreenReader(() => store.getState().app.currentScreen);
// People without an account follow a shared document live too; signing in replaces this connection.
socket.startConnectionWithQuery();
// Slices are saved a moment after they change: who leaves right after signing in must find the session again.
onAppStateChange((state) => {
  if (state !== AppStateStatus.active) persistor.flush();
});
