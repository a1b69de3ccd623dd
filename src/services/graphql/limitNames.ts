/** More than the app accepts as a name or email address. */
const MAX_NAME_LENGTH = 300;

/**
 * Truncates overlong names and emails in a response. Anyone can share a document with the user, and a list with a
 * name of a million characters takes seconds to lay out.
 */
export function limitNames(response: object) {
  for (const [field, value] of Object.entries(response)) {
    if (typeof value === 'object' && value !== null) limitNames(value);
    else if (typeof value === 'string' && value.length > MAX_NAME_LENGTH && /(name|email)$/i.test(field)) {
      Object.assign(response, { [field]: value.slice(0, MAX_NAME_LENGTH) });
    }
  }
}
