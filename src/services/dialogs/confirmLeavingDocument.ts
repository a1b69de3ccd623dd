import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';
import { ConfirmModalService } from './confirmModalService';

/**
 * For what comes from outside the app: an open document gives way only if the person wants it to. Fails when it stays,
 * which callers that only pass an action needn't look at.
 */
export function confirmLeavingDocument(leave = () => {}, stay = () => {}): Promise<unknown> {
  if (!NavigationService.checkMatchScreen(RouteName.VIEWER)) {
    leave();
    return Promise.resolve();
  }
  return ConfirmModalService.show({
    image: ImageAssets.TOAST_INFO,
    title: 'Confirm navigation',
    content: 'You are about to leave the document. Are you sure you want to proceed?',
    labelButtonYes: 'Confirm',
    onPressYes: leave,
    labelButtonNo: 'Cancel',
    onPressNo: stay,
  });
}
