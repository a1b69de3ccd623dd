const MAX_NAME_LENGTH = 255;

/** Whitespace and invisible characters. A name of only these would look empty. */
const INVISIBLE = /^[\s\p{C}\u115f\u1160\u2800\u3164\uffa0]*$/u;

/** Returns an error message, or undefined if the name is valid. */
export function validateName(name: string) {
  if (INVISIBLE.test(name)) return 'This field is required';
  return name.length > MAX_NAME_LENGTH ? `This field must have no more than ${MAX_NAME_LENGTH} characters` : undefined;
}
