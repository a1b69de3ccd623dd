/*
 * Offers two ways out of a failed screen: retrying through the caller's `onRetry`, or going back.
 * Without an earlier screen, the handler for going back is undefined, so no impossible navigation
 * is attempted.
 */
import { useNavigation } from '@react-navigation/native';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';

/** Shown instead of a screen that threw while rendering. */
export function FailedScreen({ onRetry }: { onRetry: () => void }) {
  const navigation = useNavigation();
  return (
    <ErrorContainer
      imgSrc={ImageAssets.INTERNAL_ERROR}
      title="Something went wrong"
      detail="This page could not be shown."
      btnPrimaryLabel="Try again"
      onPrimaryPress={onRetry}
      btnSecondaryLabel="Go back"
      onSecondaryPress={navigation.canGoBack() ? navigation.goBack : undefined}
    />
  );
}
