import { useContext, useEffect } from 'react';
import { isEmailAddress } from '@/services/textHelpers';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';

/** The people of the document. If one of the addresses isn't among them, they are fetched again. */
export function usePeople(addresses: string[]) {
  const { suggestions, refreshSuggestions } = useContext(ViewerContext);
  const isMissing = (address: string) => isEmailAddress(address) && !suggestions.some(({ email }) => email === address);
  // Nobody counts as missing before the first answer.
  const missing = suggestions.length > 0 ? addresses.filter(isMissing).join(' ') : '';
  useEffect(() => {
    if (missing) refreshSuggestions(missing.split(' '));
  }, [missing, refreshSuggestions]);
  return suggestions;
}
