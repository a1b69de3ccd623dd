const otherBlanks = /[\u00a0\u1680\u2000-\u200b\u202f\u205f\u3000]/g;
const unseen = /\p{Default_Ignorable_Code_Point}/gu;

/** Newer files are protected by the password in this form (RFC 4013), so that it fits however a keyboard writes it. */
export const preparedPassword = (password: string) =>
  password.replace(otherBlanks, ' ').replace(unseen, '').normalize('NFKC');
