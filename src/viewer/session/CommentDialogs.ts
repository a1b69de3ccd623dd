import type { MentionCandidate } from '@/comments/commentsApi';
import type { RequestedThread } from '@/comments/panel/panelModes';
import { ObservableValue } from '@/platform/basics/observableValue';
import type { CreatedComment } from '@/viewer-bridge/ViewerContext';

/** What the comment dialogs and panels of an open document show. */
export class CommentDialogs {
  /** A new comment annotation that still needs its text. */
  readonly drawnComment = new ObservableValue<CreatedComment | undefined>(undefined);
  readonly requestedThread = new ObservableValue<RequestedThread | undefined>(undefined);
  readonly mentionCandidates = new ObservableValue<MentionCandidate[]>([]);
}
