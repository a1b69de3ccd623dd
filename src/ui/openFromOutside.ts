import { useEffect, useEffectEvent } from 'react';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { NavigationService, type OpenRoute, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import { closePortals } from './dialogs/PortalHost';
import { ImageAssets } from './images/imageAssets';

type MayClose = () => Promise<boolean>;

const guards = new Map<ScreenKey, MayClose>();

/** Prompts the user before something from outside closes the component's screen, because work would be lost. */
export function useCloseGuard(mayClose: MayClose) {
  const screen = useScreenKey();
  const ask = useEffectEvent(mayClose);
  useEffect(() => {
    if (!screen) return;
    guards.set(screen, () => ask());
    return () => void guards.delete(screen);
  }, [screen]);
}

const openingScreens: string[] = [RouteName.VIEWER, RouteName.DOCUMENT_LOADING];

const shareScreens: string[] = [
  RouteName.SHARE_DOCUMENT,
  RouteName.SHARE_DOCUMENT_ORG,
  RouteName.ADD_SHARE_USER,
  RouteName.SHARE_SETTING,
  RouteName.BULK_UPDATE_PERMISSION,
];

/**
 * A document replaces the open one, together with the screens opened from it. The document list, as the first screen,
 * closes all others. What is only looked at replaces screens of its own kind.
 */
function findReplaced(name: RouteName): OpenRoute[] {
  const routes = NavigationService.getRouteStack()?.routes ?? [];
  if (name === RouteName.DOCUMENT || name === routes.at(0)?.name) return routes.slice(1);
  if (openingScreens.includes(name)) {
    const first = routes.findIndex((route) => openingScreens.includes(route.name));
    return first < 0 ? [] : routes.slice(first);
  }
  const kind = shareScreens.includes(name) ? shareScreens : [name];
  return routes.filter((route) => kind.includes(route.name));
}

const confirmLeavingDocument = (onPressNo: () => void) =>
  ConfirmModalService.isConfirmed({
    image: ImageAssets.TOAST_INFO,
    title: 'Confirm navigation',
    content: 'You are about to leave the document. Are you sure you want to proceed?',
    labelButtonYes: 'Confirm',
    labelButtonNo: 'Cancel',
    onPressNo,
  });

/**
 * Prompts the user about everything that would close if this screen opened. Resolves to the function that opens it, or
 * to undefined if the user stays. `onDeclined` isn't called if a prompt closes without an answer.
 */
export async function askToOpen(name: RouteName, onDeclined = () => {}) {
  const replaced = findReplaced(name);
  const isDocumentOpen = replaced.some((route) => route.name === RouteName.VIEWER);
  if (isDocumentOpen && !(await confirmLeavingDocument(onDeclined))) return undefined;
  closePortals();
  for (const { key } of [...replaced].reverse()) {
    const mayClose = guards.get(key as ScreenKey);
    if (!mayClose || (await mayClose())) continue;
    onDeclined();
    return undefined;
  }
  return (params?: object) => NavigationService.openInstead(replaced, name, params);
}

/**
 * Opens a screen for a link, a push message or a file from another app. Everything that arrives from outside comes this
 * way. Resolves to false if the user stays.
 */
export async function openFromOutside(name: RouteName, params?: object) {
  const open = await askToOpen(name);
  open?.(params);
  return !!open;
}
