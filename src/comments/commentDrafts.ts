import { getState } from '@/services/storeAccess';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';

/** The next person at this device may open the same document. */
const draftKey = (documentId: string) => `${getState().authentication.currentUser._id} ${documentId}`;

/** What somebody was writing when the document was closed under their hands, by document. */
class Drafts<Writing> {
  private readonly drafts = new Map<string, Writing>();

  save(documentId: string, writing: Writing) {
    this.drafts.set(draftKey(documentId), writing);
  }

  protected peek = (documentId: string): Writing | undefined => this.drafts.get(draftKey(documentId));

  /** For the next opening of the document; handed out once. */
  take(documentId: string): Writing | undefined {
    const place = draftKey(documentId);
    const writing = this.drafts.get(place);
    this.drafts.delete(place);
    return writing;
  }

  /** Files of the device have no id: what waits in the last one goes on in the document made of it, and in no other. */
  moveFileDraft(madeOfFile = '') {
    const writing = this.take('');
    if (madeOfFile && writing) this.save(madeOfFile, writing);
  }
}

export interface CommentDraft extends AtPageRevision {
  /** As it was drawn. */
  xfdfCommand: XfdfCommand;
  text: string;
}

export interface ReplyDraft {
  text: string;
  /** The thread's root. */
  annotationId: string;
  /** The entry that is rewritten; missing in a new reply. */
  editedId?: string;
  /** Taken from the screen, or refused: it comes back by itself, not only with its thread. */
  isInterrupted?: boolean;
}

type ReplyTarget = Omit<ReplyDraft, 'text'>;

const isSameTarget = (one: ReplyTarget, other: ReplyTarget) =>
  one.annotationId === other.annotationId && one.editedId === other.editedId;

/** Every reply waits in its thread until it is sent or given up, whatever closes the thread meanwhile. */
class ReplyDrafts extends Drafts<ReplyDraft[]> {
  all = (documentId: string) => this.peek(documentId) ?? [];

  find = (documentId: string, place: ReplyTarget) => this.all(documentId).find((reply) => isSameTarget(reply, place));

  discard(documentId: string, place: ReplyTarget) {
    const others = this.all(documentId).filter((reply) => !isSameTarget(reply, place));
    this.save(documentId, others);
  }

  /** In place of what was written there before. */
  add(documentId: string, reply: ReplyDraft) {
    this.discard(documentId, reply);
    this.save(documentId, [...this.all(documentId), reply]);
  }
}

/** Written on a page or into a form, and refused, or written in a thread that is gone. */
class UnsavedTexts extends Drafts<string> {
  add(documentId: string, text: string) {
    const earlier = this.peek(documentId)?.split('\n\n') ?? [];
    // A text that was moved afterwards is rejected twice.
    if (!earlier.includes(text)) this.save(documentId, [...earlier, text].join('\n\n'));
  }
}

export const commentDrafts = new Drafts<CommentDraft>();
export const replyDrafts = new ReplyDrafts();
export const unsavedTexts = new UnsavedTexts();
