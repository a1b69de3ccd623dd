import type { XfdfCommand } from '@/xfdf/annotationDetail';

/** What somebody was writing when the document was closed under their hands, by document. */
class Unfinished<Writing> {
  private readonly byDocument = new Map<string, Writing>();

  keep(documentId: string, writing: Writing) {
    this.byDocument.set(documentId, writing);
  }

  /** For the next opening of the document; handed out once. */
  take(documentId: string): Writing | undefined {
    const writing = this.byDocument.get(documentId);
    this.byDocument.delete(documentId);
    return writing;
  }
}

interface UnfinishedComment {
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
