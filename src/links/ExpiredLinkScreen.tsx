/*
 * Tells the user that an invitation link has expired, with a primary button that goes back;
 * useSwallowBackKey is also called while this page is rendered.
 */
import { useGoBack } from '@/state/navigation/useScreenKey';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';

export function ExpiredLink() {
  const goBack = useGoBack();
  useSwallowBackKey();
  return (
    <ErrorContainer
      imgSrc={ImageAssets.EXPIRED_LINK}
      title="The link has been expired"
      detail="The invitation link that you are looking for is expired"
      onPrimaryPress={goBack}
    />
  );
}
