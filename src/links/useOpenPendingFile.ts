import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDocumentByTemplateDeepLink, openPendingFile } from './incomingDocuments';

/** Lets the sign-in's page close and the screen come to rest. */
const OPEN_DELAY_MS = 1000;

/** A file from outside that came at the wrong moment opens once this screen is ready for it, and no document covers it. */
export function useOpenPendingFile(isReady: boolean) {
  const file = useAppSelector(({ documentUpload }) => documentUpload.shareExtensionFileWaitingLogin);
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isReady || !isInFront || !file) return;
    const timer = setTimeout(openPendingFile, OPEN_DELAY_MS, file);
    return () => clearTimeout(timer);
  }, [isReady, isInFront, file]);
}

/** The same for a form that somebody without an account has chosen. */
export function useOpenPendingTemplate(isReady: boolean) {
  const dispatch = useAppDispatch();
  const link = useAppSelector(({ documentUpload }) => documentUpload.templateDeepLink);
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isReady || !isInFront || !link) return;
    dispatch(setTemplateDeepLink(undefined));
    createDocumentByTemplateDeepLink(link);
  }, [isReady, isInFront, link, dispatch]);
}
