import { checkURL, HTML_REGEX, IS_CONTAIN_URL_REGEX } from '@/services/texts/linkPatterns';

export const MAX_ORGANIZATION_NAME_LENGTH = 100;

/** Returns an error message, or undefined if the name is valid. */
export function validateZuravaName(name: string) {
  const trimmed = name.trim();
  if (!trimmed) return 'Your Zurava name is a required field';
  if (checkURL(trimmed, IS_CONTAIN_URL_REGEX)) return 'This field must not contain URL(s).';
  return checkURL(trimmed, HTML_REGEX) ? 'This field is invalid.' : undefined;
}
