/*
 * Builds the choices for a person's role and shows them in a `ChoiceMenu`. Removal is one more
 * entry among the roles, marked by a reserved value, and the handler sorts out which of the two
 * callbacks a choice belongs to.
 */
import type { Anchor } from '@/ui/components/useAnchorRectangle';
import { type Choice, ChoiceMenu } from './ChoiceMenu';
import { SHARE_PERMISSION_BULK_UPDATE } from './sharingVocabulary';

/**
 * Shares the value space of the roles, so no role may use this value: it would be handled as a
 * removal.
 */
const REMOVE = 'REMOVE';

interface RoleMenuProps {
  isOpen: boolean;
  onClose: () => void;
  anchor: Anchor;
  /** Current role in upper case. */
  current?: string;
  /** Shows "Can view" instead of "Can View". */
  isSmall?: boolean;
  /** Adds an entry that removes the person's access, or the user's own. */
  removal?: { label: 'Remove' | 'Remove yourself'; isOnly: boolean; remove: () => void };
  onChoose: (role: string) => void;
}

export function RoleMenu({ current, isSmall, removal, onChoose, ...menu }: RoleMenuProps) {
  // For small labels, "Can View" loses its first letter, "an View" becomes "an view", and a fixed
  // "C" is put in front. This relies on labels that start with "C".
  const roles = SHARE_PERMISSION_BULK_UPDATE.map(
    ({ label, ...role }): Choice<string> => ({ ...role, label: isSmall ? `C${label.slice(1).toLowerCase()}` : label }),
  );
  // Built even without `removal`, but then not added to the choices. The line separates it from
  // the roles, so it is dropped when there are none above it.
  const remove: Choice<string> = {
    value: REMOVE,
    label: removal?.label ?? '',
    icon: 'basic-trash',
    line: !removal?.isOnly,
  };
  return (
    <ChoiceMenu
      {...menu}
      title="Permission"
      current={current}
      choices={[...(removal?.isOnly ? [] : roles), ...(removal ? [remove] : [])]}
      onChoose={(value) => {
        // Removal is tested first, because `REMOVE` also differs from `current` and would
        // otherwise reach `onChoose` as a role.
        if (value === REMOVE) removal?.remove();
        else if (value !== current) onChoose(value);
      }}
    />
  );
}
