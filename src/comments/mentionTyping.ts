import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { ChangeStep, EditorEvents } from './editor/editorMessages';
import type { Editor } from './editor/QuillEditor';
import { MentionPopupService } from './mentionPopupService';

/** What the host of an editor keeps of the mention that is being typed in it. */
export interface MentionTyping {
  field: RefObject<View | null>;
  /** Where the text begins that was typed after the at sign; absent while no mention is typed. */
  positionAfterAt?: number;
  cursor: number;
}

const defaultFormatEmail = { bold: false, italic: false, underline: false };

/** Puts the person picked in place of the at sign and what was typed after it. */
async function writeMention(editor: Editor, typing: MentionTyping, start: number) {
  const email = await MentionPopupService.show(typing.field).catch(() => undefined);
  if (!email) return;
  typing.positionAfterAt = undefined;
  const mention = `@${email} `;
  if (typing.cursor > start) void editor.call('deleteText', start, typing.cursor - start);
  void editor.call('insertText', start, mention, defaultFormatEmail);
  // The tap on the person took the cursor out of the text.
  void editor.call('setSelection', start + mention.length, 0);
}

const isDeletion = (step: ChangeStep) => Object.keys(step).join() === 'delete';

async function hasLeftMention(editor: Editor, position: number, steps: ChangeStep[]) {
  if (position === 0) return true;
  if (steps.some(isDeletion) && (await editor.call('getText', position - 1, 1)) === ' ') return true;
  return (await editor.call('getText', position, 1)) === ' ';
}

/** Offers people once an at sign begins a word, and stops when the word is over. */
export async function handleTextChange(
  { delta, source }: EditorEvents['text-change'],
  editor: Editor | null,
  typing: MentionTyping,
) {
  if (!editor || source !== 'user') return;
  const position = delta.ops[0]?.retain ?? 0;
  const isAtStart = position <= 1;
  const probe = isAtStart ? await editor.call('getText', 0, 1) : await editor.call('getText', position - 1, 2);
  if (isAtStart ? probe.trim() === '@' : probe === ' @') {
    typing.positionAfterAt = position + 1;
    // Known here already: a person may be picked before anything more is typed.
    typing.cursor = position + 1;
    await writeMention(editor, typing, isAtStart ? 0 : position);
  } else if (await hasLeftMention(editor, position, delta.ops)) {
    MentionPopupService.close();
    typing.positionAfterAt = undefined;
  }
}

/** Narrows the people offered by what stands between the at sign and the cursor. */
export async function followMention(editor: Editor | null, typing: MentionTyping) {
  if (!editor || typing.positionAfterAt === undefined) return;
  const selection = await editor.call('getSelection');
  const start = typing.positionAfterAt;
  if (start === undefined || selection?.length !== 0) return;
  typing.cursor = selection.index;
  const filter = (await editor.call('getText', start, selection.index - start)).trim();
  if (filter) MentionPopupService.setCurrentValue(filter);
}
