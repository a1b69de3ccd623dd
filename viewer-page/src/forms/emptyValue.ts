/*
 * Gives the value of a cleared field: 'Off' for switches, otherwise empty text.
 */
import type { FieldKind } from '../engine/protocol';

export const emptyValue = (kind: FieldKind) => (kind === 'check' || kind === 'radio' ? 'Off' : '');
