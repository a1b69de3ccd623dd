/*
 * Shows a list of choices over a backdrop and closes on a choice, on Escape or on a press outside.
 * Focus moves between the entries with the arrow keys, while Escape is caught on the window and so
 * works wherever the focus is.
 */
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import { Icon } from './Icon';
import type { IconName } from './icons';
import { useFocusInside } from './useFocusInside';

interface MenuEntry {
  label: string;
  icon?: IconName;
  isSelected?: boolean;
  onPress(): void;
}

interface MenuProps {
  entries: MenuEntry[];
  onClose(): void;
  children?: ComponentChildren;
}

export function Menu({ entries, onClose }: MenuProps) {
  const menu = useFocusInside<HTMLDivElement>();
  // The listener is replaced whenever onClose changes, so that Escape does not call an outdated
  // function.
  useEffect(() => {
    const closeOnEscape = ({ key }: KeyboardEvent) => key === 'Escape' && onClose();
    window.addEventListener('keydown', closeOnEscape);
    return () => window.removeEventListener('keydown', closeOnEscape);
  }, [onClose]);
  const moveFocus = (event: KeyboardEvent) => {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0;
    const buttons = [...(menu.current?.querySelectorAll('button') ?? [])];
    if (!step || buttons.length === 0) return;
    event.preventDefault();
    const present = buttons.indexOf(document.activeElement as HTMLButtonElement);
    // Focus wraps at both ends. With four entries, down from index 3 gives 4 % 4 = 0, and up from
    // index 0 gives -1, which at() reads as the last. If no entry has focus, down gives 0 and up
    // must give -1, not -2.
    const next = present < 0 && step < 0 ? -1 : present + step;
    buttons.at(next % buttons.length)?.focus();
  };
  return (
    <>
      <button type="button" class="menu-backdrop" aria-hidden="true" tabIndex={-1} onClick={onClose} />
      <div ref={menu} tabIndex={-1} class="menu" role="menu" onKeyDown={moveFocus}>
        {entries.map(({ label, icon, isSelected, onPress }) => (
          <button
            key={label}
            type="button"
            role="menuitemradio"
            aria-checked={isSelected}
            class={`menu-entry${isSelected ? ' is-selected' : ''}`}
            onClick={() => {
              // Closing comes first, so that it cannot undo what onPress opens.
              onClose();
              onPress();
            }}
          >
            {icon && <Icon name={icon} size={22} />}
            <span>{label}</span>
            {isSelected && <Icon name="check" size={18} />}
          </button>
        ))}
      </div>
    </>
  );
}
