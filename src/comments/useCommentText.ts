import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import type { MentionCandidate } from './commentsApi';
import type { EditorEvents } from './editor/editorMessages';
import type { Editor } from './editor/QuillEditor';
import { findTypedMention, type TypedMention } from './mentionTyping';

const defaultFormatEmail = { bold: false, italic: false, underline: false };

/** The text of a comment while it is written, with people offered for mentions. */
export function useCommentText(initial = '') {
  const [comment, setComment] = useState(initial);
  const [mention, setMention] = useState<TypedMention & { filter: string }>();
  const editor = useRef<Editor>(null);
  const field = useRef<View>(null);
  const found = useRef<MentionCandidate[]>(undefined);

  const writeMention = (email: string) => {
    setMention(undefined);
    if (!mention) return;
    const { start, cursor } = mention;
    const text = `@${email} `;
    void editor.current?.call('deleteText', start, cursor - start);
    void editor.current?.call('insertText', start, text, defaultFormatEmail);
    // The tap on the person took the cursor out of the text.
    void editor.current?.call('setSelection', start + text.length, 0);
  };

  return {
    comment,
    isEmpty: !removeHTMLTag(comment).trim(),
    begin: (text = '') => setComment(text),
    /** With what the editor has yet to tell, such as a person chosen just now. */
    read: async () => (await editor.current?.call('getHtml')) ?? comment,
    /** For the view around the input: people are offered beside it. */
    field,
    input: {
      editor,
      value: initial,
      onHtmlChange: ({ html }: EditorEvents['html-change']) => setComment(html),
      onTextChange(change: EditorEvents['text-change']) {
        if (change.source !== 'user') return;
        setMention((typed) => {
          const found = findTypedMention(change, typed);
          return found && { ...found, filter: change.text.slice(found.start + 1, found.cursor).trim() };
        });
      },
    },
    /** For the popup; nothing while no mention is typed. */
    mention: mention && {
      field,
      editor,
      filter: mention.filter,
      found,
      onPick: writeMention,
      onClose: () => setMention(undefined),
    },
  };
}
