import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';
import { setTemplateDeepLink } from '@/state/documentUpload/documentUploadSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { createDocumentByTemplateDeepLink, openWaitingFile } from './incomingDocuments';

/** Lets the sign-in's page close and the screen come to rest. */
const PAUSE = 1000;

/** A file from outside that came at the wrong moment opens once this screen is ready for it, and no document covers it. */
export function useWaitingFile(isReady: boolean) {
  const file = useAppSelector(({ documentUpload }) => documentUpload.shareExtensionFileWaitingLogin);
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isReady || !isInFront || !file) return;
    const timer = setTimeout(openWaitingFile, PAUSE, file);
    return () => clearTimeout(timer);
  }, [isReady, isInFront, file]);
}

/** The same for a form that somebody without an account has chosen. */
export function useWaitingTemplate(isReady: boolean) {
  const dispatch = useAppDispatch();
  const link = useAppSelector(({ documentUpload }) => documentUpload.templateDeepLink);
  const isInFront = useIsFocused();
  useEffect(() => {
    if (!isReady || !isInFront || !link) return;
    dispatch(setTemplateDeepLink(undefined));
    createDocumentByTemplateDeepLink(link);
  }, [isReady, isInFront, link, dispatch]);
}
