import type { FieldKind } from '../engine/protocol';

/** How a field says that it is empty. */
export const emptyValue = (kind: FieldKind) => (kind === 'check' || kind === 'radio' ? 'Off' : '');
