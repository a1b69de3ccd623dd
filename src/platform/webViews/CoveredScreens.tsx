import {
  type ComponentType,
  createContext,
  type PropsWithChildren,
  useContext,
  useLayoutEffect,
  useState,
} from 'react';
import { StyleSheet } from 'react-native';
import { InnerScreen, ScreenContext, type ScreenProps } from 'react-native-screens';
import { isBrowser } from '../platformInfo';

/** Values of `activityState`. */
const OUTSIDE_WINDOW = 0;
const BELOW_TOP = 1;
const ON_TOP = 2;

const Screen: ComponentType<ScreenProps> = InnerScreen;

const KeepInWindowContext = createContext((_isKept: boolean) => {});

/** While others cover the component's screen, keeps it in the window: outside, Android delays messages of web views. */
export function useKeepInWindow(isKept: boolean) {
  const keepInWindow = useContext(KeepInWindowContext);
  useLayoutEffect(() => {
    if (!isKept) return;
    keepInWindow(true);
    return () => keepInWindow(false);
  }, [isKept, keepInWindow]);
}

function CoveredScreen({ activityState, style, children, ...props }: ScreenProps) {
  const [isKept, keepInWindow] = useState(false);
  // Screens that aren't native get `display: 'none'` for this state. iOS would then end their web views.
  const isTransparent = !props.enabled && activityState === OUTSIDE_WINDOW;
  return (
    <Screen
      {...props}
      activityState={isTransparent || (isKept && activityState !== ON_TOP) ? BELOW_TOP : activityState}
      style={[style, isTransparent && styles.transparent]}
    >
      <KeepInWindowContext value={keepInWindow}>{children}</KeepInWindowContext>
    </Screen>
  );
}

/** Keeps web views running on screens that are covered, or prepared in advance. Browsers do so themselves. */
export const CoveredScreens = ({ children }: PropsWithChildren) =>
  isBrowser ? children : <ScreenContext value={CoveredScreen as never}>{children}</ScreenContext>;

const styles = StyleSheet.create({ transparent: { opacity: 0 } });
