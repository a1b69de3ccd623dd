/*
 * Sends the bridge message events with a chosen origin and compares what one listener hears.
 */
import { onExternalEvent } from './developmentBridge';

const post = (data: unknown, origin = window.location.origin) =>
  window.dispatchEvent(new MessageEvent('message', { data, origin }));

test('delivers messages that the page posts to itself, even from before there is a listener', () => {
  const heard = jest.fn();
  post({ link: 'early' });
  const stop = onExternalEvent('link', heard);
  post({ link: 'live' });
  post({ link: 'foreign' }, 'https://elsewhere.example');
  // Another kind of event, which a listener for links mustn't hear.
  post({ push: { actionType: '4' } });
  post(null);
  stop();
  post({ link: 'late' });
  expect(heard.mock.calls).toEqual([['early'], ['live']]);
});
