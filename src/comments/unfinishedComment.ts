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

  /** For the next opening of the document; handed out once. */
  take(documentId: string): Writing | undefined {
    const place = placeOf(documentId);
    const writing = this.byPlace.get(place);
    this.byPlace.delete(place);
    return writing;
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
}

export const unfinishedComments = new Unfinished<UnfinishedComment>();
export const unfinishedReplies = new Unfinished<UnfinishedReply>();
/** Written on a page or into a form, and refused. */
export const unsavedTexts = new Unfinished<string>();
