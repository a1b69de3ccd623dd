import { useContext, useEffect } from 'react';
import { useGoBack } from '@/state/navigation/useScreenKey';
import { ErrorContainer } from '@/ui/components/ErrorContainer';
import { ImageAssets } from '@/ui/images/imageAssets';
import { useSwallowBackKey } from '@/ui/useSwallowBackKey';
import { DeepLinkContext } from './DeepLinkProvider';

/** Shown if a link's Zurava or team doesn't exist. Discards the link, since another account wouldn't find it either. */
export function NotFound() {
  const goBack = useGoBack();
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
      onPrimaryPress={goBack}
    />
  );
}
