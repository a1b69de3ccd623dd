import { configureStore, type Middleware, type Reducer } from '@reduxjs/toolkit';
import { persistReducer, persistStore } from 'redux-persist';
import createSagaMiddleware from 'redux-saga';
import { reduxLocalStorage } from './reduxLocalStorage';
import { type RootState, rootReducer } from './rootReducer';

const savedRootReducer = persistReducer(
  // The slices that are saved save themselves.
  { key: 'root', version: 1, storage: reduxLocalStorage, whitelist: [], timeout: 0 },
  rootReducer,
) as unknown as Reducer<RootState>;

/** The one store of the app. Only the start-up code may hold it; everybody else is given what they need of it. */
export function createAppStore(rootWorker: () => Generator, furtherMiddleware: Middleware[] = []) {
  const sagaMiddleware = createSagaMiddleware();
  const store = configureStore({
    reducer: savedRootReducer,
    middleware: (getDefaultMiddleware) =>
      // Payloads carry callbacks and the socket registry listeners; both checks walk the whole state at every action.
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
