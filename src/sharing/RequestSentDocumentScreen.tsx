/*
 * Confirms that a request for access was sent and leads back to the home screen, while
 * `useAccessDecision` runs for the requested document.
 */
import type { RouteProp } from '@react-navigation/native';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useAccessDecision } from './useAccessDecision';

type Params = { request_sent_document: { documentId: string } };

/**
 * The document's id is needed for the hook alone; the texts are the same for all documents.
 */
export function RequestSentDocument({ route }: { route: RouteProp<Params> }) {
  useAccessDecision(route.params.documentId);
  return (
    <ErrorContainer
      imgSrc={ImageAssets.SENT}
      title="Request sent!"
      detail="Success! Your request has been sent to the document owner."
      btnPrimaryLabel="Back to Home"
      onPrimaryPress={() => NavigationService.navigate(RouteName.HOME)}
    />
  );
}
