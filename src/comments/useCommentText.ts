import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import type { MentionCandidate } from './commentsApi';
import type { EditorEvents } from './editor/editorMessages';
import type { Editor } from './editor/QuillEditor';

export const hasText = (comment: string) => removeHTMLTag(comment).trim() !== '';

/** The text of a comment while it is written, with people offered for mentions. */
export function useCommentText(initial = '') {
  const [comment, setComment] = useState(initial);
  const latestText = useRef(initial);
  const [{ mention }, setMention] = useState<EditorEvents['mention-change']>({});
  const latestMention = useRef(mention);
  const editor = useRef<Editor>(null);
  const field = useRef<View>(null);
  const found = useRef<MentionCandidate[]>(undefined);

  const hear = (text: string) => {
    latestText.current = text;
    setComment(text);
  };

  return {
    comment,
    isEmpty: !hasText(comment),
    begin: (text = '') => hear(text),
    /** What the editor has told, though it may not be drawn yet. */
    latest: () => latestText.current,
    /** With what the editor has yet to tell, such as a person chosen just now. */
    read: async () => (await editor.current?.call('getHtml')) ?? latestText.current,
    /** For the view around the input: people are offered beside it. */
    field,
    input: {
      editor,
      value: initial,
      onHtmlChange: ({ html }: EditorEvents['html-change']) => hear(html),
      onMentionChange(change: EditorEvents['mention-change']) {
        latestMention.current = change.mention;
        setMention(change);
      },
    },
    /** For the popup; nothing while no mention is typed. */
    mention: mention && {
      field,
      editor,
      filter: mention.filter,
      found,
      // Neither waits for the editor's answer: a second tap would write once more.
      onPick(address: string) {
        setMention({});
        // A letter typed right before the tap may not have been drawn yet.
        void editor.current?.call('writeMention', address, latestMention.current ?? mention);
      },
      onClose() {
        setMention({});
        void editor.current?.call('leaveMention');
      },
    },
  };
}
