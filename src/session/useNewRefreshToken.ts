/*
 * Keeps the connection flag in the store current and requests a check of the session when one is
 * due. The access token decides the signed-in flag, and that flag decides whether a check is
 * dispatched at all. The last recorded app state separates the check at start from the check after
 * a return, so both paths share one ref.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { StatusBar } from 'react-native';
import { onAppStateChange } from '@/platform/appState';
import { onNetworkChange } from '@/platform/networkState';
import { isUsable, type NetworkState } from '@/platform/networkState.types';
import { isAndroid } from '@/platform/platformInfo';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { changeStatusConnected } from '@/state/app/appSlice';
import { getAccessToken, getIsSignedInState } from '@/state/authentication/authenticationSelectors';
import { setFetchTokenSuccess, setIsSignedIn, verifyToken } from '@/state/authentication/authenticationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Colors } from '@/ui/theme/colors';
import { AppStateStatus } from '@/ui/useAppStateChange';

/** Copies the network state to the store. On Android, the status bar is dark while offline. */
function useConnectivity() {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(getIsConnectInternet);

  // An effect event reads the latest isConnected, so the subscription below can be made once and
  // still compare with the current value.
  const follow = useEffectEvent((network: NetworkState) => {
    const connected = isUsable(network);
    if (connected !== isConnected) dispatch(changeStatusConnected({ connected }));
    // Runs for each network event, even if the store already has the right value.
    if (isAndroid) StatusBar.setBackgroundColor(Colors.DARK_OPACITY(connected ? 0 : 0.7));
  });
  useEffect(() => onNetworkChange((network) => follow(network)), []);
}

/** Checks the session at app start and whenever the app returns from the background. */
export function useNewRefreshToken() {
  const dispatch = useAppDispatch();
  const accessToken = useAppSelector(getAccessToken);
  const isSignedIn = useAppSelector(getIsSignedInState);
  const lastAppState = useRef('');

  useConnectivity();

  useEffect(() => {
    dispatch(setIsSignedIn(Boolean(accessToken)));
  }, [accessToken, dispatch]);

  const followAppState = useEffectEvent((appState: string) => {
    // Only a step from background to active counts. Going from inactive to active requests
    // nothing.
    const hasReturned = appState === AppStateStatus.active && lastAppState.current === AppStateStatus.background;
    if (hasReturned && isSignedIn) dispatch(verifyToken());
    if (appState === AppStateStatus.background) dispatch(setFetchTokenSuccess(false));
    // Must come last, because the comparison above needs the previous state.
    lastAppState.current = appState;
  });
  useEffect(() => onAppStateChange((appState) => followAppState(appState)), []);

  useEffect(() => {
    // Skipped once an app state has been recorded. From then on, followAppState requests the
    // checks.
    if (isSignedIn && !lastAppState.current) dispatch(verifyToken());
  }, [isSignedIn, dispatch]);
}
