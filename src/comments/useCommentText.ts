import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { removeHTMLTag } from '@/xfdf/removeHTMLTag';
import type { MentionCandidate } from './commentsApi';
import type { EditorEvents } from './editor/editorMessages';
import type { Editor } from './editor/QuillEditor';

export const hasText = (comment: string) => removeHTMLTag(comment).trim() !== '';

/** State of a comment editor, with suggestions for mentions. */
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
    /** The last text that the editor has reported. It may not be rendered yet. */
    latest: () => latestText.current,
    /**
     * Requests the text from the editor, with changes that it hasn't reported yet, such as a mention chosen just now.
     */
    read: async () => (await editor.current?.call('getHtml')) ?? latestText.current,
    /** Ref for the view around the editor. Suggestions open beside it. */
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
    /** Props of the suggestions popup. Undefined while no mention is typed. */
    mention: mention && {
      field,
      editor,
      filter: mention.filter,
      found,
      // Both close the popup without waiting for the editor: a second tap would insert the mention twice.
      onPick(email: string) {
        setMention({});
        // The last character before the tap may not be rendered yet.
        void editor.current?.call('writeMention', email, latestMention.current ?? mention);
      },
      onClose() {
        setMention({});
        void editor.current?.call('leaveMention');
      },
    },
  };
}
