import {
  CommonActions,
  createNavigationContainerRef,
  type ParamListBase,
  type Route,
  StackActions,
} from '@react-navigation/native';
import { RouteName } from './routeName';

/** Reference to the app's only navigation container, set by the app navigator. */
export const navigationRef = createNavigationContainerRef<ParamListBase>();

type RouteParams = object | undefined;

let readCurrentScreen = () => '';

/** Passes in access to the current screen in the store, which this module must not import. */
export const setCurrentScreenReader = (read: () => string) => {
  readCurrentScreen = read;
};

const isReady = () => navigationRef.isReady() && readCurrentScreen() !== '';

const whenReady = (act: () => void) => {
  if (isReady()) act();
};

const getCurrentRoute = (): Route<string> | '' => (isReady() && navigationRef.getCurrentRoute()) || '';

const getCurrentRouteName = (): string => {
  const route = getCurrentRoute();
  return route ? route.name : '';
};

const rootNames = () => navigationRef.getRootState()?.routeNames ?? [];

const isHomeOpen = () => !!navigationRef.getRootState()?.routes.some(({ name }) => name === RouteName.HOME);

/** Navigation for screens, sagas and services. Calls before the container is ready are ignored, not queued. */
export const NavigationService = {
  navigate(name: RouteName, params?: RouteParams) {
    if (!navigationRef.isReady()) return;
    // After sign-in, a document that was already open can be the only screen in the stack.
    if (name === RouteName.HOME && !isHomeOpen()) {
      NavigationService.reset(name, params);
      return;
    }
    // Home always opens with its document list, even if another screen, such as the settings, was open there last.
    const screen = name === RouteName.HOME ? RouteName.DOCUMENT : name;
    // Without `pop`, a screen that is already in the stack would be opened a second time.
    navigationRef.dispatch(CommonActions.navigate(screen, params, { pop: true }));
  },
  isReady,
  getRouteStack: () => navigationRef.getRootState(),
  replace: (name: RouteName, params?: RouteParams) =>
    whenReady(() => navigationRef.dispatch(StackActions.replace(name, params))),
  /** Renders a screen in the background, without params. It is shown when the app opens a screen of that name. */
  prepare: (name: RouteName) =>
    whenReady(() =>
      navigationRef.dispatch({ ...CommonActions.preload(name), target: navigationRef.getRootState()?.key }),
    ),
  goBack: () => whenReady(() => navigationRef.dispatch(CommonActions.goBack())),
  canGoBack: () => navigationRef.current?.canGoBack() ?? false,
  popToTop: () => whenReady(() => navigationRef.dispatch(StackActions.popToTop())),
  pop: (count: number) => whenReady(() => navigationRef.dispatch(StackActions.pop(count))),
  push: (name: RouteName, params?: RouteParams) =>
    whenReady(() => navigationRef.dispatch(StackActions.push(name, params))),
  reset(name: RouteName, params?: RouteParams) {
    const dispatchReset = () => {
      const names = rootNames();
      // Users without a Zurava have no home route yet, so they start at the first route of their stack.
      const route = names.length === 0 || names.includes(name) ? { name, params } : { name: names[0] };
      navigationRef.dispatch(CommonActions.reset({ index: 0, routes: [route] }));
    };
    // If the caller has just changed the session, the navigator must render the new stack before the reset.
    if (navigationRef.isReady() && !rootNames().includes(name)) setTimeout(dispatchReset);
    else dispatchReset();
  },
  /** Closes a screen below the current one, together with the screens opened from it. */
  closeBelow(name: RouteName) {
    const state = navigationRef.getRootState();
    const start = state?.routes.slice(0, -1).findIndex((route) => route.name === name) ?? -1;
    if (!state || start < 0) return;
    const routes = [...state.routes.slice(0, start), ...state.routes.slice(-1)];
    navigationRef.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }));
  },
  checkMatchScreen: (name: RouteName) => isReady() && getCurrentRouteName() === name,
  /** Goes back only if this screen is still open: a link may have opened another one meanwhile. */
  leave(name: RouteName) {
    if (NavigationService.checkMatchScreen(name)) NavigationService.goBack();
  },
  getCurrentRoute,
  getCurrentRouteName,
};

/** Names of navigation methods, for callers that choose one at run time. */
export const NAVIGATION_FUNCTION = {
  reset: 'reset',
  goBack: 'goBack',
  popToTop: 'popToTop',
  replace: 'replace',
  push: 'push',
  navigate: 'navigate',
} as const satisfies Record<string, keyof typeof NavigationService>;
