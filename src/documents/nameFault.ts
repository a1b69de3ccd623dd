const LONGEST_NAME = 255;

/** What is wrong with the name of a document or folder. */
export function findNameFault(name: string) {
  if (!name) return 'This field is required';
  return name.length > LONGEST_NAME ? `This field must have no more than ${LONGEST_NAME} characters` : undefined;
}
