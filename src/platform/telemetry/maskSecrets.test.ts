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
])('%j is told as %j', (value, told) => {
  expect(maskSecrets(value)).toEqual(told);
});

test('further names are blanked where they carry a secret', () => {
  expect(maskSecrets({ input: { code: 'x' } }, ['code'])).toEqual({ input: { code: '' } });
});
