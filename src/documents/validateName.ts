const MAX_NAME_LENGTH = 255;

/** Blanks, and characters that are drawn as nothing: a name of these would be an empty row. */
const INVISIBLE = /^[\s\p{C}\u115f\u1160\u2800\u3164\uffa0]*$/u;

/** What is wrong with the name of a document or folder. */
export function validateName(name: string) {
  if (INVISIBLE.test(name)) return 'This field is required';
  return name.length > MAX_NAME_LENGTH ? `This field must have no more than ${MAX_NAME_LENGTH} characters` : undefined;
}
