/*
 * Checks that a crash while rendering stays inside one boundary, and that a retry can recover from
 * it.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text, View } from 'react-native';
import { EntryBoundary, ErrorBoundary } from './ErrorBoundary';

// React logs errors that a boundary catches, which would clutter the test output.
beforeEach(() => void jest.spyOn(console, 'error').mockImplementation(() => {}));

/**
 * Throws for a number such as 5, which has no `toUpperCase` method.
 */
const Entry = ({ text }: { text: unknown }) => <Text>{(text as string).toUpperCase()}</Text>;

/**
 * Undefined at first, so the first render of `Latest` throws. The test sets a string before it
 * retries.
 */
let latest: unknown;
const Latest = () => <Entry text={latest} />;

test('keeps the other entries visible if one throws an error', () => {
  const entries = ['one', 5, 'two'].map((text) => (
    <EntryBoundary key={text}>
      <Entry text={text} />
    </EntryBoundary>
  ));
  render(<View>{entries}</View>);
  for (const shown of ['ONE', "This entry can't be shown.", 'TWO']) expect(screen.getByText(shown)).toBeTruthy();
});

test('renders the content again after a retry', () => {
  render(
    <ErrorBoundary renderFallback={(retry) => <Text onPress={retry}>Try again</Text>}>
      <Latest />
    </ErrorBoundary>,
  );
  latest = 'mended';
  fireEvent.press(screen.getByText('Try again'));
  expect(screen.getByText('MENDED')).toBeTruthy();
});
