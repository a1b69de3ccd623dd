import { fail } from './errors';

/** The app accepts 255 characters and a file extension. Everybody who sees a longer name would wait for their lists. */
const maxLength = 300;

export function checkedName(name = ''): string {
  const trimmed = name.trim();
  if (!trimmed) fail('invalid_input', 'The name is missing.');
  return trimmed.length <= maxLength ? trimmed : fail('invalid_input', 'This name is too long.');
}
