/*
 * Checks that both hooks mask a signature in a span's URL. The session URL is undefined, so
 * `beforeSend` adds nothing to `extra`.
 */
import { reporterOptions } from './reporterOptions';

const options = reporterOptions('', { environment: '', describedUrl: 'none', getSessionUrl: () => undefined });

// Errors and performance transactions pass through different hooks.
test.each(['beforeSend', 'beforeSendTransaction'] as const)('removes signatures from URLs in %s', (door) => {
  const event = { extra: {}, spans: [{ description: 'GET https://files.example/a.pdf?signature=5e1f' }] };
  expect(options[door](event)).toMatchObject({
    spans: [{ description: 'GET https://files.example/a.pdf?signature=…' }],
  });
});
