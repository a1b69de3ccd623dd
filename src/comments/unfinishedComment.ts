import { getState } from '@/services/storeAccess';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import type { OfPages } from '@/xfdf/pageSteps';

/** The next person at this device may open the same document. */
const placeOf = (documentId: string) => `${getState().authentication.currentUser._id} ${documentId}`;

/** What somebody was writing when the document was closed under their hands, by document. */
class Unfinished<Writing> {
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

export interface UnfinishedComment extends OfPages {
  /** As it was drawn. */
  xfdfCommand: XfdfCommand;
  text: string;
}

export interface UnfinishedReply {
  text: string;
  /** The thread's root. */
  annotationId: string;
  /** The entry that is rewritten; missing in a new reply. */
  editedId?: string;
  /** Taken from the screen, or refused: it comes back by itself, not only with its thread. */
  isInterrupted?: boolean;
}

type ReplyPlace = Omit<UnfinishedReply, 'text'>;

const isSamePlace = (one: ReplyPlace, other: ReplyPlace) =>
  one.annotationId === other.annotationId && one.editedId === other.editedId;

/** Every reply waits in its thread until it is sent or given up, whatever closes the thread meanwhile. */
class UnfinishedReplies extends Unfinished<UnfinishedReply[]> {
  all = (documentId: string) => this.look(documentId) ?? [];

  find = (documentId: string, place: ReplyPlace) => this.all(documentId).find((reply) => isSamePlace(reply, place));

  drop(documentId: string, place: ReplyPlace) {
    const others = this.all(documentId).filter((reply) => !isSamePlace(reply, place));
    this.keep(documentId, others);
  }

  /** In place of what was written there before. */
  add(documentId: string, reply: UnfinishedReply) {
    this.drop(documentId, reply);
    this.keep(documentId, [...this.all(documentId), reply]);
  }
}

/** Written on a page or into a form, and refused, or written in a thread that is gone. */
class UnsavedTexts extends Unfinished<string> {
  add(documentId: string, text: string) {
    const earlier = this.take(documentId);
    this.keep(documentId, earlier ? `${earlier}\n\n${text}` : text);
  }
}

export const unfinishedComments = new Unfinished<UnfinishedComment>();
export const unfinishedReplies = new UnfinishedReplies();
export const unsavedTexts = new UnsavedTexts();
