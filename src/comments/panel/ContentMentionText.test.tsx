/*
 * Renders huge comments of three shapes and checks that one press on "Show more" more than doubles
 * the output without using much processor time.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ContentMentionText } from './ContentMentionText';

test.each([
  ['paragraphs', '<p>one</p>'.repeat(200_000)],
  ['characters', 'one two &amp; '.repeat(60_000)],
  ['open tags', `one ${'<'.repeat(800_000)}`],
])('shows only the start of a comment with very many %s until more is requested', (_what, content) => {
  // Counted in microseconds, so both renders together must stay below two seconds.
  const start = process.cpuUsage();
  render(<ContentMentionText content={content} />);
  const count = () => JSON.stringify(screen.toJSON()).length;
  const before = count();
  fireEvent.press(screen.getByText('Show more'));
  expect(count()).toBeGreaterThan(before * 2);
  expect(process.cpuUsage(start).user).toBeLessThan(2_000_000);
});
