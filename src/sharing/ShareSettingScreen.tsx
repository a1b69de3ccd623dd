/*
 * Shows the link settings of one document inside a card. The route parameters say which document
 * is meant and what title the header gets. A press outside the card runs `closeAll`, which decides
 * from the navigation stack how many screens to pop.
 */
import { isTablet } from '@/platform/platformInfo';
import { ELEMENT_PURPOSE_CLICK } from '@/services/tracking/trackingConstants';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import { ScrollPage } from '@/ui/components/ScrollPage';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { LinkSettings } from './LinkSettings';
import { ShareCard } from './ShareCard';
import { type SharedDocumentParams, useDocumentOfScreen } from './useSharedDocument';

/** Closes this screen, and also the share screen below it unless it was opened from the viewer. */
function closeAll(screen?: ScreenKey) {
  const below = NavigationService.getRouteStack()?.routes.at(-2)?.name;
  // With the routes viewer and settings, one screen is popped; with viewer, share and settings it
  // is two, because the second route from the top is then not the viewer. An absent stack also
  // gives two.
  NavigationService.pop(screen, below === RouteName.VIEWER ? 1 : 2);
}

export function ShareSetting({ route }: { route: { params: SharedDocumentParams & { titleHeader?: string } } }) {
  const screen = useScreenKey();
  return (
    <ShareCard onPressOutside={() => closeAll(screen)}>
      <TavixHeader title={route.params.titleHeader} enableSafeArea={!isTablet()} />
      <ScrollPage>
        <LinkSettings
          document={useDocumentOfScreen(route.params)}
          purposeOfCopy={ELEMENT_PURPOSE_CLICK.COPY_DOC_LINK_FROM_SHARE_SETTINGS_MODAL}
        />
      </ScrollPage>
    </ShareCard>
  );
}
