import { useContext, useEffect } from 'react';
import { NavigationService } from '@/state/navigation/navigationService';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { DeepLinkContext } from './DeepLinkProvider';

/** A Zurava or team that doesn't exist: no other account would find it either. */
export function NotFound() {
  const { payloadDeeplink, removePayload } = useContext(DeepLinkContext);
  useSwallowBackKey();
  useEffect(() => {
    if (payloadDeeplink) removePayload();
  }, [payloadDeeplink, removePayload]);

  return (
    <ErrorContainer
      imgSrc={ImageAssets.NOT_FOUND}
      title="Page not found"
      detail="The page you are looking for doesn't seem to exist."
      btnPrimaryLabel="Go to Document list"
      onPrimaryPress={NavigationService.goBack}
    />
  );
}
