import { configureStore, type Middleware, type Reducer } from '@reduxjs/toolkit';
import { freeze } from 'immer';
import { persistReducer, persistStore } from 'redux-persist';
import createSagaMiddleware from 'redux-saga';
import { reduxLocalStorage } from './reduxLocalStorage';
import { type RootState, rootReducer } from './rootReducer';

const savedRootReducer = persistReducer(
  // The root itself saves nothing: persisted slices have their own `persistReducer`.
  { key: 'root', version: 1, storage: reduxLocalStorage, whitelist: [], timeout: 0 },
  rootReducer,
) as unknown as Reducer<RootState>;

/** In development, throws at whoever changes the state outside a reducer. Visits only what is new in the state. */
const freezeState: Reducer<RootState> = (state, action) => freeze(savedRootReducer(state, action), true);

/** Creates the app's store. Only the start-up code may keep a reference to it; other modules receive what they need. */
export function createAppStore(rootWorker: () => Generator, furtherMiddleware: Middleware[] = []) {
  const sagaMiddleware = createSagaMiddleware();
  const store = configureStore({
    reducer: __DEV__ ? freezeState : savedRootReducer,
    middleware: (getDefaultMiddleware) =>
      // Both checks are off: payloads contain callbacks, the socket slice contains listeners, and the checks traverse
      // the whole state on every action.
      getDefaultMiddleware({ serializableCheck: false, immutableCheck: false }).concat(
        sagaMiddleware,
        ...furtherMiddleware,
      ),
  });
  sagaMiddleware.run(rootWorker);
  return { store, persistor: persistStore(store) };
}

type AppStore = ReturnType<typeof createAppStore>['store'];
export type AppDispatch = AppStore['dispatch'];
