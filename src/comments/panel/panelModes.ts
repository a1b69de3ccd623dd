export const ModalCommentMode = {
  Normal: 'normal',
  AddReply: 'add reply',
  PageList: 'page list',
  Edit: 'edit',
} as const;
export type ModalCommentMode = (typeof ModalCommentMode)[keyof typeof ModalCommentMode];

/** What the panel lists: comment threads, or all other annotations with the notes on them. */
export enum ModalCommentContent {
  comments = 0,
  annotations = 1,
}

export const isWritingMode = (mode: ModalCommentMode) =>
  mode === ModalCommentMode.AddReply || mode === ModalCommentMode.Edit;

export interface RequestedThread {
  content: ModalCommentContent;
  /** Id of the thread's root, or empty to show the list. */
  annotationId: string;
}
