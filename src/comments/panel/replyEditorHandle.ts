import type { RefObject } from 'react';
import { delay } from '@/services/requestHelpers';

/** Lets other components save the reply before they remove its editor. */
export interface ReplyEditorHandle {
  /** Resolves once the editor has reported everything that was typed. */
  flush(): Promise<unknown>;
  /** Saves the text reported so far as a draft. */
  keep(isInterrupted?: boolean): void;
}

/** A crashed editor never responds. */
const MAX_WAIT_MS = 500;

/** Call this before the reply editor is removed: the last characters may not have been reported yet. */
export async function saveReplyDraft({ current }: RefObject<ReplyEditorHandle | null>) {
  if (!current) return;
  await Promise.race([current.flush(), delay(MAX_WAIT_MS)]);
  current.keep();
}
