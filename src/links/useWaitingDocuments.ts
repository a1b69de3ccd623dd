import { useEffect } from 'react';
import { setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDocumentByTemplateDeepLink, openWaitingFile } from './incomingDocuments';

/** Lets the sign-in's page close and the screen come to rest. */
const PAUSE = 1000;

/** A file from outside that came at the wrong moment opens once this screen is ready for it. */
export function useWaitingFile(isReady: boolean) {
  const file = useAppSelector(({ documentUpload }) => documentUpload.shareExtensionFileWaitingLogin);
  useEffect(() => {
    if (!isReady || !file) return;
    const timer = setTimeout(openWaitingFile, PAUSE, file);
    return () => clearTimeout(timer);
  }, [isReady, file]);
}

/** The same for a form that somebody without an account has chosen. */
export function useWaitingTemplate(isReady: boolean) {
  const dispatch = useAppDispatch();
  const link = useAppSelector(({ documentUpload }) => documentUpload.templateDeepLink);
  useEffect(() => {
    if (!isReady || !link) return;
    dispatch(setTemplateDeepLink(undefined));
    createDocumentByTemplateDeepLink(link);
  }, [isReady, link, dispatch]);
}
