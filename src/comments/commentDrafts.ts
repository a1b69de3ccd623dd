import { getState } from '@/services/storeAccess';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision, PageChange } from '@/xfdf/pageSteps';

/** Includes the user, because another one may open the same document on this device. */
const draftKey = (documentId: string) => `${getState().authentication.currentUser._id} ${documentId}`;

/** Texts that were being written when their document was closed, by document. */
class Drafts<Writing> {
  private readonly drafts = new Map<string, Writing>();

  save(documentId: string, writing: Writing) {
    this.drafts.set(draftKey(documentId), writing);
  }

  protected peek = (documentId: string): Writing | undefined => this.drafts.get(draftKey(documentId));

  /** Returns the draft and removes it. */
  take(documentId: string): Writing | undefined {
    const key = draftKey(documentId);
    const writing = this.drafts.get(key);
    this.drafts.delete(key);
    return writing;
  }

  /**
   * Local files have no id, so their draft is stored under an empty string. Moves it to the document that was created
   * from the file, or discards it.
   */
  moveFileDraft(madeOfFile = '') {
    const writing = this.take('');
    if (madeOfFile && writing) this.save(madeOfFile, writing);
  }
}

export interface CommentDraft extends AtPageRevision {
  /** The annotation as the user has drawn it. */
  xfdfCommand: XfdfCommand;
  text: string;
  /** Returns the page changes that were applied here after it was drawn. Needed if it has no page revision. */
  changesSince?: () => PageChange[];
}

export interface ReplyDraft {
  text: string;
  /** Id of the thread's root. */
  annotationId: string;
  /** Id of the edited entry. Undefined for a new reply. */
  editedId?: string;
  /**
   * True if the editor was closed by a reload, or the server has rejected the text. The draft then reopens by itself,
   * not only with its thread.
   */
  isInterrupted?: boolean;
}

type ReplyTarget = Omit<ReplyDraft, 'text'>;

const isSameTarget = (one: ReplyTarget, other: ReplyTarget) =>
  one.annotationId === other.annotationId && one.editedId === other.editedId;

/** Keeps replies until they are sent or cancelled, even if their thread is closed. */
class ReplyDrafts extends Drafts<ReplyDraft[]> {
  all = (documentId: string) => this.peek(documentId) ?? [];

  find = (documentId: string, target: ReplyTarget) => this.all(documentId).find((reply) => isSameTarget(reply, target));

  discard(documentId: string, target: ReplyTarget) {
    const others = this.all(documentId).filter((reply) => !isSameTarget(reply, target));
    this.save(documentId, others);
  }

  /** Call this when the user deletes an entry whose edit they haven't finished. */
  discardEdits(documentId: string, editedId: string) {
    const others = this.all(documentId).filter((reply) => reply.editedId !== editedId);
    this.save(documentId, others);
  }

  /** Replaces an earlier draft for the same entry. */
  add(documentId: string, reply: ReplyDraft) {
    this.discard(documentId, reply);
    this.save(documentId, [...this.all(documentId), reply]);
  }
}

/** Texts of annotations and form fields that the server has rejected, and replies to deleted threads. */
class UnsavedTexts extends Drafts<string> {
  add(documentId: string, text: string) {
    const earlier = this.peek(documentId)?.split('\n\n') ?? [];
    // If the user has also moved the annotation, its text is rejected twice.
    if (!earlier.includes(text)) this.save(documentId, [...earlier, text].join('\n\n'));
  }
}

export const commentDrafts = new Drafts<CommentDraft>();
export const replyDrafts = new ReplyDrafts();
export const unsavedTexts = new UnsavedTexts();
