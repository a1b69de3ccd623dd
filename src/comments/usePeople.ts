import { useContext, useEffect } from 'react';
import { isEmailAddress } from '@/services/texts/textHelpers';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';

/** Returns the people of the document. Reloads them if one of the addresses is missing. */
export function usePeople(addresses: string[]) {
  const { suggestions, refreshSuggestions } = useContext(ViewerContext);
  const isMissing = (address: string) => isEmailAddress(address) && !suggestions.some(({ email }) => email === address);
  // Before the first response, all addresses would be missing.
  const missing = suggestions.length > 0 ? addresses.filter(isMissing).join(' ') : '';
  useEffect(() => {
    if (missing) refreshSuggestions(missing.split(' '));
  }, [missing, refreshSuggestions]);
  return suggestions;
}
