/*
 * Gives a component the current app state and renders it again on each reported change.
 */
import { useEffect, useState } from 'react';
import { getAppState, onAppStateChange } from '@/platform/appState';

export const AppStateStatus = {
  active: 'active',
  background: 'background',
  inactive: 'inactive',
  unknown: 'unknown',
  extension: 'extension',
} as const;

export type AppStateStatus = (typeof AppStateStatus)[keyof typeof AppStateStatus];

export function useAppStateChange() {
  // The getter is passed uncalled, so React runs it for the first render only.
  const [appState, setAppState] = useState(getAppState);
  useEffect(() => onAppStateChange(setAppState), []);
  return appState;
}
