import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';

export const RequestSentDocument = () => (
  <ErrorContainer
    imgSrc={ImageAssets.SENT}
    title="Request sent!"
    detail="Success! Your request has been sent to the document owner."
    btnPrimaryLabel="Back to Home"
    onPrimaryPress={() => NavigationService.navigate(RouteName.HOME)}
  />
);
