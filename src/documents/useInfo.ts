import { useEffect, useState } from 'react';
import { handleError } from '@/services/handleError';

/** Asks anew at every opening. After a failure there are no facts: nothing is made up in their place. */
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
      // Who has left, or signed out, hears nothing of it.
      if (isShown) handleError({ error });
      show();
    });
    return () => {
      isShown = false;
    };
  }, [ask, id]);

  return { facts, isLoading };
}
