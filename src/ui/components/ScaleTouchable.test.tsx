/*
 * Checks through `Button` that a press is ignored while the promise of an earlier one is pending,
 * and works again once that promise has settled.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Button } from './Button';

const frames = () => act(() => new Promise((resolve) => setTimeout(resolve, 100)));

it('ignores a second press until the first one has finished', async () => {
  let finish = () => {};
  const copy = jest.fn(
    () =>
      new Promise<void>((resolve) => {
        // Hands the promise's resolver to the test, which decides when the handler finishes.
        finish = resolve;
      }),
  );
  render(<Button label="Copy" onPress={copy} />);
  const press = () => fireEvent.press(screen.getByText('Copy'));
  press();
  press();
  await frames();
  press();
  await frames();
  expect(copy).toHaveBeenCalledTimes(1);
  finish();
  await frames();
  press();
  await frames();
  expect(copy).toHaveBeenCalledTimes(2);
});
