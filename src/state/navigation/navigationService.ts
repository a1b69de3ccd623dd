import {
  CommonActions,
  createNavigationContainerRef,
  type ParamListBase,
  type Route,
  StackActions,
} from '@react-navigation/native';
import { RouteName } from './routeName';

/** The one navigation container; the app navigator attaches it. */
export const navigationRef = createNavigationContainerRef<ParamListBase>();

type RouteParams = object | undefined;

let readCurrentScreen = () => '';

/** Gives the service the app slice's current screen, which it may not import from the store. */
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

/**
 * Every screen, worker and service navigates through these. Nothing is queued: what comes before the container is
 * ready is dropped.
 */
export const NavigationService = {
  navigate(name: RouteName, params?: RouteParams) {
    if (!navigationRef.isReady()) return;
    if (name === RouteName.HOME && !rootNames().includes(name)) {
      NavigationService.reset(name, params);
      return;
    }
    // Home begins with its list of documents, whatever was opened there last, such as the settings.
    const screen = name === RouteName.HOME ? RouteName.DOCUMENT : name;
    // Without `pop` a screen that lies further down would be opened a second time.
    navigationRef.dispatch(CommonActions.navigate(screen, params, { pop: true }));
  },
  isReady,
  getRouteStack: () => navigationRef.getRootState(),
  replace: (name: RouteName, params?: RouteParams) =>
    whenReady(() => navigationRef.dispatch(StackActions.replace(name, params))),
  goBack: () => whenReady(() => navigationRef.dispatch(CommonActions.goBack())),
  canGoBack: () => navigationRef.current?.canGoBack() ?? false,
  popToTop: () => whenReady(() => navigationRef.dispatch(StackActions.popToTop())),
  pop: (count: number) => whenReady(() => navigationRef.dispatch(StackActions.pop(count))),
  push: (name: RouteName, params?: RouteParams) =>
    whenReady(() => navigationRef.dispatch(StackActions.push(name, params))),
  reset(name: RouteName, params?: RouteParams) {
    const dispatchReset = () => {
      const names = rootNames();
      // Somebody without a Zurava has no home yet: they begin where their stack does.
      const route = names.length === 0 || names.includes(name) ? { name, params } : { name: names[0] };
      navigationRef.dispatch(CommonActions.reset({ index: 0, routes: [route] }));
    };
    // A caller may change the session and reset to a route of the new stack in one step: that stack is drawn first.
    if (navigationRef.isReady() && !rootNames().includes(name)) setTimeout(dispatchReset);
    else dispatchReset();
  },
  /** Closes a screen that lies below the shown one, with all that has been opened from it. */
  closeBelow(name: RouteName) {
    const state = navigationRef.getRootState();
    const start = state?.routes.slice(0, -1).findIndex((route) => route.name === name) ?? -1;
    if (!state || start < 0) return;
    const routes = [...state.routes.slice(0, start), ...state.routes.slice(-1)];
    navigationRef.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 }));
  },
  checkMatchScreen: (name: RouteName) => isReady() && getCurrentRouteName() === name,
  /** For whoever has finished on that screen: by then a link may have led to another one. */
  leave(name: RouteName) {
    if (NavigationService.checkMatchScreen(name)) NavigationService.goBack();
  },
  getCurrentRoute,
  getCurrentRouteName,
};

/** For callers that choose the operation at run time. */
export const NAVIGATION_FUNCTION = {
  reset: 'reset',
  goBack: 'goBack',
  popToTop: 'popToTop',
  replace: 'replace',
  push: 'push',
  navigate: 'navigate',
} as const satisfies Record<string, keyof typeof NavigationService>;
