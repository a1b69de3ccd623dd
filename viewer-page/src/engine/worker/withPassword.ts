const otherBlanks = /[\u00a0\u1680\u2000-\u200b\u202f\u205f\u3000]/g;
const unseen = /\p{Default_Ignorable_Code_Point}/gu;

/**
 * Newer files are protected by the password in a prepared form (RFC 4013), so that it fits however a keyboard writes it.
 * As it was typed comes first, since not every program prepares it.
 */
export async function withPassword<T>(password: string, open: (password: string) => Promise<T>): Promise<T> {
  const prepared = password.replace(otherBlanks, ' ').replace(unseen, '').normalize('NFKC');
  if (prepared === password) return open(password);
  return open(password).catch(() => open(prepared));
}
