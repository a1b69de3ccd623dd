import { useEffect, useEffectEvent } from 'react';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { NavigationService, type OpenRoute, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { SHARE_SCREENS } from '@/state/navigation/shareScreens';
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

/** A document, or what is shown in its place. */
const openingScreens: string[] = [RouteName.VIEWER, RouteName.DOCUMENT_LOADING, RouteName.REQUEST_ACCESS_DOCUMENT];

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
  const kind: string[] = SHARE_SCREENS.includes(name) ? SHARE_SCREENS : [name];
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
 * to undefined if the user stays. `onDeclined` is called if they don't want to open it, but not if they only have to
 * finish something else first.
 */
export async function askToOpen(name: RouteName, onDeclined = () => {}) {
  const asked = new Set<string>();
  let isLeavingDocument = false;

  /** Looks again after each prompt, because a document that reloads meanwhile is on another screen. */
  const mayOpen = async (): Promise<boolean> => {
    const replaced = findReplaced(name).filter(({ key }) => !asked.has(key));
    if (!isLeavingDocument && replaced.some((route) => route.name === RouteName.VIEWER)) {
      isLeavingDocument = await confirmLeavingDocument(onDeclined);
      return isLeavingDocument && mayOpen();
    }
    closePortals();
    const key = replaced.at(-1)?.key as ScreenKey | undefined;
    if (!key) return true;
    asked.add(key);
    return ((await guards.get(key)?.()) ?? true) && mayOpen();
  };

  const open = async (params?: object) => {
    const isOpen = await mayOpen();
    if (isOpen) NavigationService.openInstead(findReplaced(name), name, params);
    return isOpen;
  };
  return (await mayOpen()) ? open : undefined;
}

/**
 * Opens a screen for a link, a push message or a file from another app. Everything that arrives from outside comes this
 * way. Resolves to false if the user stays. Otherwise, `prepare` is called before the screen opens.
 */
export async function openFromOutside(name: RouteName, params?: object, prepare?: () => void) {
  const open = await askToOpen(name);
  if (open) prepare?.();
  return !!(await open?.(params));
}
