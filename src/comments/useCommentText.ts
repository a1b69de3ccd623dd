import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { removeHTMLTag } from '@/viewer-bridge/xfdf/removeHTMLTag';
import type { EditorEvents } from './editor/editorMessages';
import type { Editor } from './editor/QuillEditor';
import { followMention, handleTextChange, type MentionTyping } from './mentionTyping';

/** The text of a comment while it is written, with people offered for mentions. */
export function useCommentText() {
  const [comment, setComment] = useState('');
  const editor = useRef<Editor>(null);
  const field = useRef<View>(null);
  const typing = useRef<MentionTyping>({ field, cursor: 0 });

  return {
    comment,
    isEmpty: !removeHTMLTag(comment).trim(),
    clear: () => setComment(''),
    /** For the view around the input: people are offered beside it. */
    field,
    input: {
      editor,
      onTextChange: (change: EditorEvents['text-change']) =>
        void handleTextChange(change, editor.current, typing.current),
      onHtmlChange({ html }: EditorEvents['html-change']) {
        setComment(html);
        void followMention(editor.current, typing.current);
      },
    },
  };
}
