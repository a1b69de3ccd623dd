/*
 * Takes a template link that was stored earlier and creates its document when the screen can show
 * it. Until the screen is both ready and focused, the link stays in the store.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { getTemplateDeepLink } from '@/state/document/documentSelectors';
import { setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDocumentByTemplateDeepLink } from './incomingDocuments';

/** Creates a document from the pending template link, once this screen is ready and focused. */
export function useOpenPendingTemplate(isReady: boolean) {
  const dispatch = useAppDispatch();
  const link = useAppSelector(getTemplateDeepLink);
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isReady || !isInFront || !link) return;
    // Cleared before the document is created. Otherwise, the link would still be pending when this
    // screen regains focus, and would create a second document.
    dispatch(setTemplateDeepLink(undefined));
    createDocumentByTemplateDeepLink(link);
  }, [isReady, isInFront, link, dispatch]);
}
