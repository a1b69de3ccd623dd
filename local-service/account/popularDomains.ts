const popularDomains = new Set([
  'mailbox.example',
  'gmail.com',
  'outlook.com',
  'hotmail.com',
  'yahoo.com',
  'icloud.com',
]);

export const isAddress = (text: string) => /^[^\s@]+@[^\s@][^\s@.]*\.[^\s@]+$/.test(text);

export const domainOf = (email: string) => email.slice(email.lastIndexOf('@') + 1).toLowerCase();

/** Addresses at a public mail domain say nothing about where somebody works. */
export const isPopularDomain = (email: string) => popularDomains.has(domainOf(email));
