import { useContext, useEffect } from 'react';
import { isEmailAddress } from '@/services/texts/textHelpers';
import { ViewerContext } from '@/viewer-bridge/ViewerContext';

/** Returns the people of the document. Reloads them if one of the emails is missing. */
export function usePeople(emails: string[]) {
  const { suggestions, refreshSuggestions } = useContext(ViewerContext);
  const isMissing = (email: string) => isEmailAddress(email) && !suggestions.some((person) => person.email === email);
  // Before the first response, all emails would be missing.
  const missing = suggestions.length > 0 ? emails.filter(isMissing).join(' ') : '';
  useEffect(() => {
    if (missing) refreshSuggestions(missing.split(' '));
  }, [missing, refreshSuggestions]);
  return suggestions;
}
