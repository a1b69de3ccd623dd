import type { RefObject } from 'react';
import { delay } from '@/services/requestHelpers';

/** What the box in which a reply is written lends to those who take it away. */
export interface ReplyEditorHandle {
  /** Done once the editor has told all that was typed. */
  flush(): Promise<unknown>;
  /** In its thread, with what was told so far. */
  keep(isInterrupted?: boolean): void;
}

/** An editor that has broken down tells nothing more. */
const MAX_WAIT_MS = 500;

/** Before the box goes, and its editor with it: the last words may still be on their way. */
export async function saveReplyDraft({ current }: RefObject<ReplyEditorHandle | null>) {
  if (!current) return;
  await Promise.race([current.flush(), delay(MAX_WAIT_MS)]);
  current.keep();
}
