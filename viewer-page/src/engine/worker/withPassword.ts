const otherBlanks = /[\u00a0\u1680\u2000-\u200b\u202f\u205f\u3000]/g;
const unseen = /\p{Default_Ignorable_Code_Point}/gu;

/**
 * Tries the password as typed first, then in normalized form (RFC 4013). Newer files use the normalized form, but not
 * all programs apply it.
 */
export async function withPassword<T>(password: string, open: (password: string) => Promise<T>): Promise<T> {
  const prepared = password.replace(otherBlanks, ' ').replace(unseen, '').normalize('NFKC');
  if (prepared === password) return open(password);
  return open(password).catch(() => open(prepared));
}
