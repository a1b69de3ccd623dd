const popularDomains = new Set([
  'mailbox.example',
  'gmail.com',
  'outlook.com',
  'hotmail.com',
  'yahoo.com',
  'icloud.com',
]);

/** Mail servers accept no longer addresses. */
const maxLength = 254;

export const isEmail = (text: string) => text.length <= maxLength && /^[^\s@]+@[^\s@][^\s@.]*\.[^\s@]+$/.test(text);

export const domainOf = (email: string) => email.slice(email.lastIndexOf('@') + 1).toLowerCase();

/** True for public mail providers, whose domain doesn't tell where the user works. */
export const isPopularDomain = (email: string) => popularDomains.has(domainOf(email));
