import type { JSX, Ref } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { Icon } from './Icon';
import type { IconName } from './icons';

interface IconButtonProps {
  icon: IconName;
  label: string;
  onPress(): void;
  isSelected?: boolean;
  isDisabled?: boolean;
  /** Colour of a small line under the icon, for example the tool's colour. */
  mark?: string;
  buttonRef?: Ref<HTMLButtonElement>;
}

const longPressMilliseconds = 450;

/**
 * Shows the button's label on a long press, because touch screens have no hover. The press then has no other effect.
 */
function useNameOnLongPress(onPress: () => void) {
  const [place, setPlace] = useState<{ left: number; top: number }>();
  const timer = useRef(0);
  const wasHeld = useRef(false);
  const end = () => {
    clearTimeout(timer.current);
    setPlace(undefined);
  };
  const events = {
    onPointerDown({ pointerType, currentTarget }: JSX.TargetedPointerEvent<HTMLButtonElement>) {
      wasHeld.current = false;
      if (pointerType !== 'touch') return;
      timer.current = window.setTimeout(() => {
        const { left, right, bottom } = currentTarget.getBoundingClientRect();
        const middle = Math.min(window.innerWidth - 70, Math.max(70, (left + right) / 2));
        wasHeld.current = true;
        setPlace({ left: middle, top: bottom + 4 });
      }, longPressMilliseconds);
    },
    onPointerUp: end,
    onPointerCancel: end,
    onContextMenu: (event: Event) => event.preventDefault(),
    onClick() {
      // Ignore only the click that ends a long press. Keyboards and screen readers click without pointer events.
      if (!wasHeld.current) onPress();
      wasHeld.current = false;
    },
  };
  return { place, events };
}

export function IconButton({ icon, label, onPress, isSelected, isDisabled, mark, buttonRef }: IconButtonProps) {
  const { place, events } = useNameOnLongPress(onPress);
  return (
    <button
      ref={buttonRef}
      type="button"
      class={`icon-button${isSelected ? ' is-selected' : ''}`}
      aria-label={label}
      aria-pressed={isSelected}
      title={label}
      disabled={isDisabled}
      {...events}
    >
      <Icon name={icon} />
      {mark && <span class="icon-button-mark" style={{ background: mark }} />}
      {place && (
        <span class="icon-button-name" style={place}>
          {label}
        </span>
      )}
    </button>
  );
}
