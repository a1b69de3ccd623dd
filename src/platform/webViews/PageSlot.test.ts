/*
 * Checks that a slot buffers a page's messages until a receiver claims it, and that a removed page
 * reaches no later receiver.
 */
import { PageSlot } from './PageSlot';

const post = () => {};
const error = (text: string) => ({ type: 'event', event: { onDocumentError: text } }) as const;

it('gives a page to one PageFrame only, with all its earlier messages', () => {
  const slot = new PageSlot();
  const [first, second] = [jest.fn(), jest.fn()];
  slot.receive(0, { type: 'ready' }, post);
  const removePage = slot.claim(first);
  removePage();
  slot.claim(second);
  // Page 0 is already removed and the slot now expects page 1, so this message is dropped.
  slot.receive(0, error('of the previous document'), post);
  slot.receive(1, { type: 'ready' }, post);
  expect(first.mock.calls).toEqual([[{ type: 'ready' }, post]]);
  expect(second.mock.calls).toEqual([[{ type: 'ready' }, post]]);
  expect(slot.state.get()).toEqual({ page: 1, receiver: second });
});
