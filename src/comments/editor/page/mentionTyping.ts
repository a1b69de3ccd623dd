import type { ChangeStep, TextChange, TextSpan } from '../editorMessages';

export interface Typing {
  delta: TextChange;
  /** The complete text after the change. */
  text: string;
}

const isBlank = (text: string, position: number) => text[position] === ' ';
const isDeletion = (step: ChangeStep) => Object.keys(step).join() === 'delete';
const insertedLength = (steps: ChangeStep[]) =>
  steps.reduce((length, { insert }) => length + (typeof insert === 'string' ? insert.length : 0), 0);

/**
 * Returns the mention that is being typed, or undefined. It starts with an @ at the beginning of a word and ends with
 * that word.
 */
export function findTypedMention({ delta, text }: Typing, typed?: TextSpan): TextSpan | undefined {
  const position = delta.ops[0]?.retain ?? 0;
  const end = position + insertedLength(delta.ops);
  const hasDeletedToBlank = delta.ops.some(isDeletion) && isBlank(text, position - 1);
  if (isBlank(text, position) || hasDeletedToBlank) return undefined;
  if (position <= 1 && text.startsWith('@')) return { start: 0, end };
  if (position > 1 && text.slice(position - 1, position + 1) === ' @') return { start: position, end };
  const goesOn = typed && position > typed.start && position <= typed.end;
  return goesOn ? { start: typed.start, end } : undefined;
}
