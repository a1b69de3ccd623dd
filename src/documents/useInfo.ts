import { useEffect, useState } from 'react';
import { handleError } from '@/services/errors/handleError';

/** Loads details whenever a screen opens. `facts` is undefined after an error. */
export function useInfo<Facts>(ask: (id: string) => Promise<Facts | undefined>, id: string | undefined) {
  const [facts, setFacts] = useState<Facts>();
  const [isLoading, setIsLoading] = useState(!!id);

  useEffect(() => {
    if (!id) return;
    let isShown = true;
    const show = (answer?: Facts) => {
      if (!isShown) return;
      setFacts(answer);
      setIsLoading(false);
    };
    ask(id).then(show, (error) => {
      // No error message if the user has left the screen or signed out.
      if (isShown) handleError({ error });
      show();
    });
    return () => {
      isShown = false;
    };
  }, [ask, id]);

  return { facts, isLoading };
}
