import { Colors } from '@/ui/theme/colors';
import { REGEX_TEXT_AND_NUMBER, UPPERCASE_CHARACTER_REGEX } from './linkPatterns';

const AVATAR_PALETTE = [
  Colors.SECONDARY_50,
  Colors.OTHER_3,
  Colors.OTHER_2,
  Colors.SUCCESS_50,
  Colors.WARNING_50,
  Colors.PRIMARY_60,
  Colors.PRIMARY_80,
  Colors.PERSIAN_PINK,
];

const NO_INITIALS = 'NA';

/** Removes diacritics. */
export const convertToEnglish = (text: string) => text.normalize('NFD').replace(/[\u0300-\u036f]/g, '');

/** Returns one or two initials for an avatar, without changing their case. */
export function GenerateFirstLetterName(name?: string) {
  if (!name || !REGEX_TEXT_AND_NUMBER.test(convertToEnglish(name).replaceAll(' ', ''))) return NO_INITIALS;
  const parts = name.split(' ');
  return parts.length > 1 ? parts[0].charAt(0) + parts[parts.length - 1].charAt(0) : name.charAt(0);
}

/** Turns an email address into a name, for users without one: "ada.king@harbor.example" becomes "ada king". */
export const nameFromEmail = (text: string) =>
  isEmailAddress(text)
    ? text
        .split('@')[0]
        .replace(/[^\p{L}\d]+/gu, ' ')
        .trim()
    : text;

/** Returns a user's avatar colour, which depends only on the initials. */
export function HashColorFromUserName(name?: string) {
  const initials = GenerateFirstLetterName(name);
  const sum = [...Array(initials.length).keys()].reduce((total, index) => total + initials.charCodeAt(index), 0);
  return AVATAR_PALETTE[sum % AVATAR_PALETTE.length];
}

/** Truncates names in notifications and lists to 23 characters. */
export const maxLength23 = (text: string) => (text.length > 23 ? `${text.slice(0, 20)}...` : text);

/** Mail providers ignore the case, and people type their address in different ways. */
export const isSameEmail = (one = '', other = '') => one.toLowerCase() === other.toLowerCase();

export const getDomainFromEmail = (email?: string) => (email ? email.split('@')[1] : '');

export const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Suggests a name for the first Zurava: the user's for public email domains, otherwise the company's. */
export function getNameZuravaByEmail(email: string, isPopularDomain?: boolean) {
  const [person, domain = ''] = email.split('@');
  return capitalize(isPopularDomain ? person : domain.split('.')[0]);
}

export function camelToSnakeCase(text?: string) {
  if (!text) return '';
  const start = text.charAt(0).toLowerCase() + text.slice(1);
  return start.replace(UPPERCASE_CHARACTER_REGEX, (letter) => `_${letter.toLowerCase()}`);
}

export const isEmailAddress = (text?: string) => /^[^\s@<>]+@[^\s@<>]+\.[^\s@<>.]+$/.test(text ?? '');
