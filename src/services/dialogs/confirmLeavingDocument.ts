import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';
import { ConfirmModalService } from './confirmModalService';

/**
 * Asks the user before a link or file from outside the app replaces the open document. Rejects if the user stays;
 * callers that pass callbacks can ignore that.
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
