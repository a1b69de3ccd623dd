import type { EditorMessage, TextSpan } from '../editorMessages';
import { findTypedMention, type Typing } from './mentionTyping';

/**
 * The mention that the user is typing. Its keys are handled in the page: a response from the app would arrive after the
 * next keystrokes and change their text.
 */
export class MentionInput {
  private typed?: TextSpan;
  private offered: string[] = [];
  private chosen = -1;

  constructor(
    private readonly tell: (message: EditorMessage) => void,
    private readonly replace: (span: TextSpan, text: string) => void,
  ) {}

  get isTyped() {
    return !!this.typed;
  }

  hear(typing: Typing) {
    const typed = findTypedMention(typing, this.typed);
    if (!typed) return this.leave();
    this.typed = typed;
    const filter = typing.text.slice(typed.start + 1, typed.end).trim();
    this.tell({ type: 'mention-change', data: { mention: { ...typed, filter } } });
  }

  offer(emails: string[]) {
    this.offered = emails;
    this.choose(-1);
  }

  write(email: string, typed: TextSpan) {
    this.replace(typed, `@${email} `);
    this.leave();
  }

  leave() {
    if (!this.typed) return;
    this.typed = undefined;
    this.choose(-1);
    this.tell({ type: 'mention-change', data: {} });
  }

  /** Returns false if the editor should handle the key as usual. */
  press(key: string) {
    const { typed, offered, chosen } = this;
    if (!typed || offered.length === 0 || (key === 'Enter' && chosen < 0)) return false;
    if (key === 'Escape') this.leave();
    else if (key === 'Enter') this.write(offered[chosen], typed);
    else {
      const next = key === 'ArrowDown' ? chosen + 1 : Math.max(chosen, 0) - 1;
      this.choose((next + offered.length) % offered.length);
    }
    return true;
  }

  private choose(index: number) {
    if (index === this.chosen) return;
    this.chosen = index;
    this.tell({ type: 'choice-change', data: { index } });
  }
}
