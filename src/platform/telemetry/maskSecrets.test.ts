/*
 * Pins that secrets are blanked by field name, also inside nested lists, and cut out of free text,
 * while a boolean such as `isTokenOld` keeps its value and a function becomes undefined.
 */
import { maskSecrets } from './maskSecrets';

test.each([
  [
    { accessToken: 'x', isTokenOld: true, name: 'Ada' },
    { accessToken: '', isTokenOld: true, name: 'Ada' },
  ],
  [{ headers: [{ Authorization: 'Bearer x' }] }, { headers: [{ Authorization: '' }] }],
  ['failed at https://a.example/b?token=x&page=2', 'failed at https://a.example/b?token=…&page=2'],
  ['sent Bearer eyJhbGciOi.eyJzdWIi.c2ln', 'sent …'],
  [
    { code: 'no_permission', done: () => 1 },
    { code: 'no_permission', done: undefined },
  ],
])('masks %j as %j', (value, told) => {
  expect(maskSecrets(value)).toEqual(told);
});

// "code" alone isn't a secret name, as `no_permission` above shows.
test('masks additional names that carry a secret', () => {
  expect(maskSecrets({ input: { code: 'x' } }, ['code'])).toEqual({ input: { code: '' } });
});
