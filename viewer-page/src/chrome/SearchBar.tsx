/*
 * Searches the document while the user types and steps through the hits. The text stays in the
 * input element, and the results come from the state signal of the search, whose changes render
 * the bar again.
 */
import { useEffect, useRef } from 'preact/hooks';
import type { TextSearch } from '../text/TextSearch';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { useSignal } from './useSignal';

const typingDebounceMilliseconds = 220;

export function SearchBar({ search, onClose }: { search: TextSearch; onClose(): void }) {
  const { hits, current, isRunning, hasFailed } = useSignal(search.state);
  const field = useRef<HTMLInputElement>(null);
  const bar = useRef<HTMLElement>(null);
  const timer = useRef(0);
  useEffect(() => {
    // Must be read before the field takes the focus, so that closing can give it back.
    const before = document.activeElement;
    field.current?.focus();
    return () => {
      // A search still waiting for its delay would otherwise start after the stop.
      clearTimeout(timer.current);
      search.stop();
      // Focus that has already moved elsewhere on the page is left there.
      const hasFocus = bar.current?.contains(document.activeElement);
      if (hasFocus && before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, [search]);
  // Undefined on the first render, when the field does not exist yet. An outcome is shown only for
  // a text with no hits once the search has ended.
  const words = field.current?.value.trim();
  const outcome = words && !isRunning ? (hasFailed ? 'Search failed' : 'Not found') : '';
  return (
    <search ref={bar} class="search-bar" onKeyDown={({ key }) => key === 'Escape' && onClose()}>
      <Icon name="search" size={20} />
      <input
        ref={field}
        type="search"
        enterkeyhint="search"
        placeholder="Search in this document"
        aria-label="Search in this document"
        onKeyDown={({ key }) => key === 'Enter' && search.step(1)}
        onInput={({ currentTarget }) => {
          // Each input restarts the delay, so fast typing leads to one search.
          clearTimeout(timer.current);
          timer.current = window.setTimeout(() => void search.find(currentTarget.value), typingDebounceMilliseconds);
        }}
      />
      <output>{hits.length > 0 ? `${current + 1} / ${hits.length}` : outcome}</output>
      <IconButton icon="caret-up" label="Previous" isDisabled={hits.length === 0} onPress={() => search.step(-1)} />
      <IconButton icon="caret-down" label="Next" isDisabled={hits.length === 0} onPress={() => search.step(1)} />
      <IconButton icon="close" label="Close search" onPress={onClose} />
    </search>
  );
}
