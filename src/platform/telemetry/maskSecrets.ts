const SECRET_NAME = /token|secret|password|passcode|x-?mb|authorization|cookie|credential|signed_?url|presigned/i;
const SECRET_TEXT =
  /Bearer\s+[^\s"',;]+|\beyJ[\w-]+\.[\w-]+\.[\w-]*|((?:token|code|signature|secret|credentials-id)=)[^&\s"']+/gi;
const MAX_DEPTH = 8;

const cleanText = (text: string) => text.replace(SECRET_TEXT, (_, name?: string) => (name ? `${name}…` : '…'));

/**
 * Returns a copy that is safe to log: values of secret fields are masked, and tokens are removed from other strings.
 * `moreNames` are additional field names to mask, such as "code" in a sign-in request.
 */
export function maskSecrets(value: unknown, moreNames: string[] = [], depth = 0): unknown {
  if (typeof value === 'string') return cleanText(value);
  if (typeof value === 'function' || depth > MAX_DEPTH) return undefined;
  if (Array.isArray(value)) return value.map((entry) => maskSecrets(entry, moreNames, depth + 1));
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Error) {
    const { name, message, stack = '' } = value;
    return Object.assign(new Error(cleanText(message)), { name, stack: cleanText(stack) });
  }
  return Object.fromEntries(
    Object.entries(value).map(([name, entry]) => {
      const isSecret = SECRET_NAME.test(name) || moreNames.includes(name);
      return [name, isSecret && typeof entry !== 'boolean' ? '' : maskSecrets(entry, moreNames, depth + 1)];
    }),
  );
}
