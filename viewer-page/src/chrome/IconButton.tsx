import type { Ref } from 'preact';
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

export function IconButton({ icon, label, onPress, isSelected, isDisabled, mark, buttonRef }: IconButtonProps) {
  return (
    <button
      ref={buttonRef}
      type="button"
      class={`icon-button${isSelected ? ' is-selected' : ''}`}
      aria-label={label}
      aria-pressed={isSelected}
      title={label}
      disabled={isDisabled}
      onClick={onPress}
    >
      <Icon name={icon} />
      {mark && <span class="icon-button-mark" style={{ background: mark }} />}
    </button>
  );
}
