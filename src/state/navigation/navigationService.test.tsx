/*
 * Runs NavigationService against a real React Navigation tree: a root stack whose home screen
 * holds tabs, one of which holds a stack of its own. The tests call the service inside `act`, then
 * compare the names in the root stack or the focused route. The container reference and the screen
 * reader are shared module state, so the reader is set again before each test.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { act, render } from '@testing-library/react-native';
import { useEffect } from 'react';
import { NavigationService, navigationRef, setCurrentScreenReader } from './navigationService';
import { RouteName } from './routeName';

const Root = createStackNavigator();
const Tab = createBottomTabNavigator();
/**
 * The folder list is registered both here and in the root stack, so the focused navigator decides
 * which one opens.
 */
const Inner = createStackNavigator();

const Empty = () => null;

const saveWork = jest.fn();

function Document() {
  const navigation = useNavigation();
  // `addListener` returns its unsubscribe function, which the effect passes on as its cleanup.
  useEffect(() => navigation.addListener('beforeRemove', saveWork), [navigation]);
  return null;
}

const Documents = () => (
  <Inner.Navigator>
    <Inner.Screen name={RouteName.DOCUMENT} component={Empty} />
    <Inner.Screen name={RouteName.FOLDER_DOCUMENT_LIST} component={Empty} />
  </Inner.Navigator>
);

const Tabs = () => (
  <Tab.Navigator screenOptions={{ animation: 'none' }}>
    <Tab.Screen name={RouteName.DOCUMENTS_TAB} component={Documents} />
    <Tab.Screen name={RouteName.SETTINGS_TAB} component={Empty} />
  </Tab.Navigator>
);

/**
 * The session swaps only the first screen. The other three exist in both sessions, so an open
 * viewer survives the change.
 */
const App = ({ isSignedIn = true }) => (
  <NavigationContainer ref={navigationRef} navigationInChildEnabled>
    <Root.Navigator screenOptions={{ animation: 'none' }}>
      {isSignedIn ? (
        <Root.Screen name={RouteName.HOME} component={Tabs} />
      ) : (
        <Root.Screen name={RouteName.SIGN_IN} component={Empty} />
      )}
      <Root.Screen name={RouteName.SEARCH} component={Empty} />
      <Root.Screen name={RouteName.VIEWER} component={Document} />
      <Root.Screen name={RouteName.FOLDER_DOCUMENT_LIST} component={Empty} />
    </Root.Navigator>
  </NavigationContainer>
);

const rootRoutes = () => NavigationService.getRouteStack()?.routes.map(({ name }) => name);

// A non-empty name makes `isReady` depend on the container alone. The first test overrides it with
// an empty one.
beforeEach(() => {
  saveWork.mockClear();
  setCurrentScreenReader(() => 'document');
});

test('allows only navigate until the first screen is known', () => {
  // The reader already returns a name here, but no container is rendered, so the check fails.
  expect(NavigationService.checkMatchScreen(RouteName.DOCUMENT)).toBe(false);
  setCurrentScreenReader(() => '');
  render(<App />);
  // Dropped by `whenReady`, because the reader returns an empty name although the container is
  // ready.
  act(() => NavigationService.push(RouteName.SEARCH));
  expect(rootRoutes()).toEqual(['home']);
  expect(NavigationService.getCurrentRouteName()).toBe('');
  // `navigate` checks only the container, so it works where `push` did not.
  act(() => NavigationService.navigate(RouteName.SEARCH));
  expect(rootRoutes()).toEqual(['home', 'search']);
});

test('opens a route in the nearest navigator, and reuses a screen that is already open', () => {
  render(<App />);
  // The focus is in the inner stack, which has this route and handles the action. The root stack
  // stays as it is.
  act(() => NavigationService.navigate(RouteName.FOLDER_DOCUMENT_LIST));
  expect(rootRoutes()).toEqual(['home']);
  expect(NavigationService.checkMatchScreen(RouteName.FOLDER_DOCUMENT_LIST)).toBe(true);

  act(() => NavigationService.navigate(RouteName.SEARCH));
  act(() => NavigationService.navigate(RouteName.FOLDER_DOCUMENT_LIST));
  expect(rootRoutes()).toEqual(['home', 'search', 'folder_document_list']);

  // Search is at index 1 and no document is open (-1), so `pop` is true and the folder list above
  // it closes.
  act(() => NavigationService.navigate(RouteName.SEARCH));
  expect(rootRoutes()).toEqual(['home', 'search']);
});

test('opens a screen again if going back to it would close a document', () => {
  render(<App />);
  act(() => NavigationService.navigate(RouteName.SEARCH));
  act(() => NavigationService.navigate(RouteName.VIEWER));
  // Search is at index 1, below the viewer at 2, so `pop` is false and a second search screen is
  // added.
  act(() => NavigationService.navigate(RouteName.SEARCH));
  expect(rootRoutes()).toEqual(['home', 'search', 'viewer', 'search']);
  expect(NavigationService.isDocumentOpen()).toBe(true);
});

test.each([RouteName.DOCUMENT, RouteName.HOME])(
  'returns to the documents from a screen above the tabs with %s',
  (name) => {
    render(<App />);
    // Puts the settings in front within the tabs, so that merely uncovering home would not pass
    // the test.
    act(() => NavigationService.navigate(RouteName.SETTINGS_TAB));
    act(() => NavigationService.navigate(RouteName.VIEWER));
    act(() => NavigationService.navigate(name));
    expect(NavigationService.getCurrentRouteName()).toBe('document');
    expect(rootRoutes()).toEqual(['home']);
  },
);

test('closes or replaces only the given screen, even if another one covers it', () => {
  render(<App />);
  act(() => NavigationService.navigate(RouteName.FOLDER_DOCUMENT_LIST));
  // The key must be read while the screen is in front, since `currentScreen` returns the focused
  // route.
  const folder = NavigationService.currentScreen();
  act(() => NavigationService.navigate(RouteName.SEARCH));
  const search = NavigationService.currentScreen();
  act(() => NavigationService.navigate(RouteName.VIEWER));
  // The key is found in the inner stack, which becomes the target, so the root stack keeps its
  // three routes.
  act(() => NavigationService.goBack(folder));
  expect(rootRoutes()).toEqual(['home', 'search', 'viewer']);
  act(() => NavigationService.replace(search, RouteName.FOLDER_DOCUMENT_LIST));
  expect(rootRoutes()).toEqual(['home', 'folder_document_list', 'viewer']);
  // Search was replaced, so its key is in no navigator and nothing is dispatched.
  act(() => NavigationService.goBack(search));
  act(() => NavigationService.leave(RouteName.FOLDER_DOCUMENT_LIST));
  expect(rootRoutes()).toEqual(['home', 'viewer']);
  act(() => NavigationService.leave(RouteName.VIEWER));
  // The inner folder list would be in front here if `goBack(folder)` had not closed it.
  expect(NavigationService.getCurrentRouteName()).toBe('document');
});

test('lets a document save its work before the document list replaces it', () => {
  render(<App />);
  act(() => NavigationService.navigate(RouteName.VIEWER));
  const replaced = NavigationService.getRouteStack()?.routes.slice(1) ?? [];
  // The root stack has no document route, so the viewer is first removed by a reset to home, and
  // only then does `navigate` run. The listener is therefore called once.
  act(() => NavigationService.openInstead(replaced, RouteName.DOCUMENT));
  expect(rootRoutes()).toEqual(['home']);
  expect(saveWork).toHaveBeenCalledTimes(1);
});

test('delays a reset until the screens of the new session exist', () => {
  jest.useFakeTimers();
  const { rerender } = render(<App isSignedIn={false} />);
  act(() => NavigationService.navigate(RouteName.SEARCH));
  // Home is not among the route names yet, so this only schedules the reset.
  NavigationService.reset(RouteName.HOME);
  rerender(<App />);
  // The callback reads the route names again and now finds home. Run before the rerender, it would
  // have fallen back to the first route, sign_in.
  act(() => jest.runOnlyPendingTimers());
  expect(rootRoutes()).toEqual(['home']);
  jest.useRealTimers();
});

test.each([
  ['the sign-in screen', false, 'sign_in'],
  ['the home screen', true, 'home'],
])('leads from a document that stayed open over a session change to %s', async (_name, isSignedIn, start) => {
  // Starts in the opposite session, so that the rerender removes the first screen and leaves the
  // viewer alone.
  const { rerender } = render(<App isSignedIn={!isSignedIn} />);
  act(() => NavigationService.navigate(RouteName.VIEWER));
  rerender(<App isSignedIn={isSignedIn} />);
  expect(rootRoutes()).toEqual(['viewer']);
  await act(async () => {
    NavigationService.navigate(RouteName.HOME);
    // Without a home route the reset waits for a timer. This later timer fires after it.
    await new Promise((resolve) => setTimeout(resolve));
  });
  expect(rootRoutes()).toEqual([start]);
});
