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
  lineColor?: string;
  buttonRef?: Ref<HTMLButtonElement>;
}

const longPressMilliseconds = 450;

/**
 * Shows the button's label on a long press, because touch screens have no hover. The press then has no other effect.
 */
function useNameOnLongPress(onPress: () => void) {
  const [labelPosition, setLabelPosition] = useState<{ left: number; top: number }>();
  const timer = useRef(0);
  const wasHeld = useRef(false);
  const end = () => {
    clearTimeout(timer.current);
    setLabelPosition(undefined);
  };
  const events = {
    onPointerDown({ pointerType, currentTarget }: JSX.TargetedPointerEvent<HTMLButtonElement>) {
      wasHeld.current = false;
      if (pointerType !== 'touch') return;
      timer.current = window.setTimeout(() => {
        const { left, right, bottom } = currentTarget.getBoundingClientRect();
        const middle = Math.min(window.innerWidth - 70, Math.max(70, (left + right) / 2));
        wasHeld.current = true;
        setLabelPosition({ left: middle, top: bottom + 4 });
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
  return { labelPosition, events };
}

export function IconButton({ icon, label, onPress, isSelected, isDisabled, lineColor, buttonRef }: IconButtonProps) {
  const { labelPosition, events } = useNameOnLongPress(onPress);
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
      {lineColor && <span class="icon-button-line" style={{ background: lineColor }} />}
      {labelPosition && (
        <span class="icon-button-name" style={labelPosition}>
          {label}
        </span>
      )}
    </button>
  );
}
