import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationAction,
  type NavigationState,
  type ParamListBase,
  type PartialState,
  type Route,
  StackActions,
} from '@react-navigation/native';
import { randomId } from '@/platform/basics/randomId';
import { RouteName } from './routeName';

/** Reference to the app's only navigation container, set by the app navigator. */
export const navigationRef = createNavigationContainerRef<ParamListBase>();

type RouteParams = object | undefined;

export type OpenRoute = Pick<Route<string>, 'key' | 'name'>;

const rootState = () => (navigationRef.isReady() ? navigationRef.getRootState() : undefined);

/**
 * Identifies an open screen. Components get it from `useScreenKey`. Other code receives it, or reads it from
 * `currentScreen` before it waits for anything: by the time of a response, another screen may be in front.
 */
export type ScreenKey = string & { readonly isScreenKey: true };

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

const rootNames = () => rootState()?.routeNames ?? [];

const findScreen = (name: RouteName) =>
  rootState()?.routes.findLast((route) => route.name === name)?.key as ScreenKey | undefined;

/** A document that is open, or about to open. */
const documentScreens: string[] = [RouteName.VIEWER, RouteName.DOCUMENT_LOADING];

const lastIndexOf = (...names: string[]) =>
  rootState()?.routes.findLastIndex((route) => names.includes(route.name)) ?? -1;

const isHomeOpen = () => !!rootState()?.routes.some(({ name }) => name === RouteName.HOME);

/** Finds the navigator that contains a screen: the tabs have stacks of their own. */
function findNavigator(
  screen: string,
  state: NavigationState | PartialState<NavigationState> | undefined = rootState(),
): typeof state {
  if (state?.routes.some(({ key }) => key === screen)) return state;
  for (const route of state?.routes ?? []) {
    const inner = route.state && findNavigator(screen, route.state);
    if (inner) return inner;
  }
  return undefined;
}

/** Does nothing if the screen has closed. */
const dispatchFrom = (screen: ScreenKey | undefined, action: NavigationAction) =>
  whenReady(() => {
    const target = screen && findNavigator(screen)?.key;
    if (target) navigationRef.dispatch({ ...action, source: screen, target });
  });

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
    // Goes back to a screen that is already in the stack, unless that would close a document above it.
    const pop = lastIndexOf(screen) < 0 || lastIndexOf(screen) >= lastIndexOf(...documentScreens);
    navigationRef.dispatch(CommonActions.navigate(screen, params, { pop }));
  },
  isReady,
  getRouteStack: rootState,
  /** Renders a screen in the background, without params. It is shown when the app opens a screen of that name. */
  prepare: (name: RouteName) =>
    whenReady(() =>
      navigationRef.dispatch({ ...CommonActions.preload(name), target: navigationRef.getRootState()?.key }),
    ),
  /** Replaces this screen, even if another one covers it. */
  replace: (screen: ScreenKey | undefined, name: RouteName, params?: RouteParams) =>
    dispatchFrom(screen, StackActions.replace(name, params)),
  /** Closes this screen, even if another one covers it. */
  goBack: (screen: ScreenKey | undefined) => dispatchFrom(screen, CommonActions.goBack()),
  canGoBack: () => navigationRef.current?.canGoBack() ?? false,
  popToTop: () => whenReady(() => navigationRef.dispatch(StackActions.popToTop())),
  /** Closes this screen and those below it, `count` in total. */
  pop: (screen: ScreenKey | undefined, count: number) => dispatchFrom(screen, StackActions.pop(count)),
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
  checkMatchScreen: (name: RouteName) => isReady() && getCurrentRouteName() === name,
  /** Opens a screen in place of others. The rest stays below it. */
  openInstead(replaced: OpenRoute[], name: RouteName, params?: RouteParams) {
    const state = rootState();
    const keys = new Set(replaced.map(({ key }) => key));
    const kept = state?.routes.filter(({ key }) => !keys.has(key)) ?? [];
    // False for screens of the tabs, and for one that stays open.
    const isAdded = state?.routeNames.includes(name) && !kept.some((route) => route.name === name);
    const routes = isAdded ? [...kept, { key: `${name}-${randomId()}`, name, params }] : kept;
    // Also before navigating to a tab, which would close the others without the event on which they save their work.
    if (state && routes.length > 0) {
      whenReady(() => navigationRef.dispatch(CommonActions.reset({ ...state, routes, index: routes.length - 1 })));
    }
    if (!isAdded) NavigationService.navigate(name, params);
  },
  /** Closes the latest screen of this kind. For sagas, which don't know the screen that has started them. */
  leave: (name: RouteName) => NavigationService.goBack(findScreen(name)),
  /** True also while other screens cover the document. */
  isDocumentOpen: () => lastIndexOf(...documentScreens) >= 0,
  /** True also while another screen covers this one. */
  isOpen: (screen: ScreenKey | undefined) => !!screen && !!findNavigator(screen),
  currentScreen: () => (NavigationService.getCurrentRoute() || undefined)?.key as ScreenKey | undefined,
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
