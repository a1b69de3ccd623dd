/*
 * Checks the store both through its own methods and through localStorage, where the tests inspect
 * and alter the raw entries.
 */
import { keyValueStore } from './keyValueStore';

test('keeps the types of values, and stores nothing in plain text', () => {
  keyValueStore.set('session', '{"accessToken":"hidden"}');
  keyValueStore.set('flag', false);
  keyValueStore.set('count', 3);
  expect(keyValueStore.getString('session')).toBe('{"accessToken":"hidden"}');
  expect(keyValueStore.getBoolean('flag')).toBe(false);
  expect(keyValueStore.getNumber('count')).toBe(3);
  // The entry exists but holds a boolean, so it must not be converted to a string.
  expect(keyValueStore.getString('flag')).toBeUndefined();
  expect(JSON.stringify({ ...localStorage })).not.toContain('hidden');
});

test('treats a renamed or damaged entry as missing', () => {
  keyValueStore.set('one', 'text');
  // Finds the entry by its ending, so the test doesn't depend on the prefix.
  const [stored] = Object.keys(localStorage).filter((key) => key.endsWith('one'));
  // Copies an intact value to another name. It was sealed for the first name, so opening it under
  // the second must fail.
  localStorage.setItem(stored.replace(/one$/, 'two'), localStorage.getItem(stored) as string);
  localStorage.setItem(stored.replace(/one$/, 'three'), 'damaged');
  expect([keyValueStore.getString('two'), keyValueStore.getString('three')]).toEqual([undefined, undefined]);
  keyValueStore.delete('one');
  expect(keyValueStore.getString('one')).toBeUndefined();
});
