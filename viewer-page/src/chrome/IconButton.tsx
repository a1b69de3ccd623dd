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
  /** A small line under the icon, for instance a tool's colour. */
  mark?: string;
  buttonRef?: Ref<HTMLButtonElement>;
}

const longPressMilliseconds = 450;

/** A finger can't hover: held on the button, it gets its name and nothing else. */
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
      // A key or a screen reader presses without a pointer: only the click that ends the hold is left out.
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
