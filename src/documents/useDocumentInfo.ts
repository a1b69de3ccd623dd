import { useEffect, useState } from 'react';
import { handleError } from '@/services/handleError';
import { getPDFInfoApi, type PDFInfo } from './documentsApi';

/** Asks anew at every opening. After a failure there are no facts: nothing is made up in their place. */
export function useDocumentInfo(documentId: string | undefined) {
  const [info, setInfo] = useState<PDFInfo>();
  const [isLoading, setIsLoading] = useState(!!documentId);

  useEffect(() => {
    if (!documentId) return;
    let isShown = true;
    const show = (answer?: PDFInfo) => {
      if (!isShown) return;
      setInfo(answer);
      setIsLoading(false);
    };
    getPDFInfoApi(documentId).then(show, (error) => {
      show();
      handleError({ error });
    });
    return () => {
      isShown = false;
    };
  }, [documentId]);

  return { info, isLoading };
}
