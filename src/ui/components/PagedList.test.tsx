/*
 * Drives the list with hand-made layout, size and scroll events and counts its requests for more
 * items.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import { PagedList } from './PagedList';

const ask = jest.fn();
const list = (count: number) => (
  <PagedList
    testID="list"
    data={Array.from({ length: count }, String)}
    renderItem={() => <View />}
    onEndReached={ask}
  />
);
/**
 * The sizes of 1 don't affect the requests: `PagedList` reads only the offset from this event.
 */
const scrollTo = (y: number) =>
  fireEvent(screen.getByTestId('list'), 'scroll', {
    nativeEvent: {
      contentOffset: { x: 0, y },
      contentSize: { width: 1, height: 1 },
      layoutMeasurement: { width: 1, height: 1 },
    },
  });
const grow = (height: number) => fireEvent(screen.getByTestId('list'), 'contentSizeChange', 300, height);

test('requests each page once, and again if the user returns to the end after a failure', () => {
  render(list(15));
  fireEvent(screen.getByTestId('list'), 'layout', { nativeEvent: { layout: { x: 0, y: 0, width: 300, height: 700 } } });
  grow(1500);
  expect(ask).not.toHaveBeenCalled();
  // Leaves 1500 - 700 - 500 = 300, which is within half the visible height, 350, so the first
  // request goes out.
  scrollTo(500);
  // The loading spinner makes the content longer.
  grow(1540);
  scrollTo(800);
  expect(ask).toHaveBeenCalledTimes(1);

  screen.rerender(list(30));
  grow(3000);
  scrollTo(2300);
  expect(ask).toHaveBeenCalledTimes(2);

  // At the top, 2300 remain. That clears the remembered count, so the same 30 items can trigger
  // another request.
  scrollTo(0);
  scrollTo(2300);
  expect(ask).toHaveBeenCalledTimes(3);
});
