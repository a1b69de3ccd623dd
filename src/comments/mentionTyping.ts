import type { ChangeStep, EditorEvents } from './editor/editorMessages';

/** From the at sign to the cursor. */
export interface TypedMention {
  start: number;
  cursor: number;
}

const isBlank = (text: string, position: number) => text[position] === ' ';
const isDeletion = (step: ChangeStep) => Object.keys(step).join() === 'delete';
const insertedLength = (steps: ChangeStep[]) =>
  steps.reduce((length, { insert }) => length + (typeof insert === 'string' ? insert.length : 0), 0);

/** The mention that is being typed after a change: one begins with an at sign that begins a word, and ends with it. */
export function findTypedMention(
  { delta, text }: EditorEvents['text-change'],
  typed?: TypedMention,
): TypedMention | undefined {
  const position = delta.ops[0]?.retain ?? 0;
  const cursor = position + insertedLength(delta.ops);
  const hasDeletedToBlank = delta.ops.some(isDeletion) && isBlank(text, position - 1);
  if (isBlank(text, position) || hasDeletedToBlank) return undefined;
  if (position <= 1 && text.startsWith('@')) return { start: 0, cursor };
  if (position > 1 && text.slice(position - 1, position + 1) === ' @') return { start: position, cursor };
  const goesOn = typed && position > typed.start && position <= typed.cursor;
  return goesOn ? { start: typed.start, cursor } : undefined;
}
