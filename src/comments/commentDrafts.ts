import { getState } from '@/services/storeAccess';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { AtPageRevision } from '@/xfdf/pageSteps';

/** The next person at this device may open the same document. */
const placeOf = (documentId: string) => `${getState().authentication.currentUser._id} ${documentId}`;

/** What somebody was writing when the document was closed under their hands, by document. */
class Drafts<Writing> {
  private readonly byPlace = new Map<string, Writing>();

  keep(documentId: string, writing: Writing) {
    this.byPlace.set(placeOf(documentId), writing);
  }

  protected look = (documentId: string): Writing | undefined => this.byPlace.get(placeOf(documentId));

  /** For the next opening of the document; handed out once. */
  take(documentId: string): Writing | undefined {
    const place = placeOf(documentId);
    const writing = this.byPlace.get(place);
    this.byPlace.delete(place);
    return writing;
  }

  /** Files of the device have no id: what waits in the last one goes on in the document made of it, and in no other. */
  leaveFile(madeOfFile = '') {
    const writing = this.take('');
    if (madeOfFile && writing) this.keep(madeOfFile, writing);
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

type ReplyPlace = Omit<ReplyDraft, 'text'>;

const isSamePlace = (one: ReplyPlace, other: ReplyPlace) =>
  one.annotationId === other.annotationId && one.editedId === other.editedId;

/** Every reply waits in its thread until it is sent or given up, whatever closes the thread meanwhile. */
class ReplyDrafts extends Drafts<ReplyDraft[]> {
  all = (documentId: string) => this.look(documentId) ?? [];

  find = (documentId: string, place: ReplyPlace) => this.all(documentId).find((reply) => isSamePlace(reply, place));

  drop(documentId: string, place: ReplyPlace) {
    const others = this.all(documentId).filter((reply) => !isSamePlace(reply, place));
    this.keep(documentId, others);
  }

  /** In place of what was written there before. */
  add(documentId: string, reply: ReplyDraft) {
    this.drop(documentId, reply);
    this.keep(documentId, [...this.all(documentId), reply]);
  }
}

/** Written on a page or into a form, and refused, or written in a thread that is gone. */
class UnsavedTexts extends Drafts<string> {
  add(documentId: string, text: string) {
    const earlier = this.take(documentId);
    this.keep(documentId, earlier ? `${earlier}\n\n${text}` : text);
  }
}

export const commentDrafts = new Drafts<CommentDraft>();
export const replyDrafts = new ReplyDrafts();
export const unsavedTexts = new UnsavedTexts();
