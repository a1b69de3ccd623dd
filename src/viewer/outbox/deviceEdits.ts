import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { type BufferedChange, type BufferedEdits, changePendingUpload, findPendingUpload } from './pendingUploads';

const idsIn = ({ action, xfdfCommand = '' }: EmittedChange) =>
  action === AnnotationEvent.DELETE
    ? PDFCore.getDeletedIdsFromXfdf(xfdfCommand)
    : [PDFCore.getAttributeFromXfdf(xfdfCommand, 'name')];

/** What somebody does with an open file of the device, until it can be told to the service. */
export class DeviceEdits {
  private changes: BufferedChange[] = [];
  private readonly fields: BufferedEdits['fields'] = [];
  /** Of the record with which the file waits: the edits are kept beside it. */
  fileId?: string;

  get isEmpty() {
    return this.changes.length === 0 && this.fields.length === 0;
  }

  /** With which the file waits for the service, or for its owner. */
  get record() {
    return findPendingUpload(this.fileId)?.record;
  }

  /** Nothing keeps them but the open viewer. */
  get wouldBeLost() {
    return !this.isEmpty && !this.record;
  }

  /** Of several changes to one annotation the last says everything. */
  addChange(change: EmittedChange) {
    const { annotationType, action, xfdfCommand, comment, imageRemoteId } = change;
    const annotationIds = idsIn(change);
    const isOutdated = (earlier: BufferedChange) => earlier.annotationIds.every((id) => annotationIds.includes(id));
    this.changes = this.changes.filter((earlier) => !isOutdated(earlier));
    this.changes.push({ annotationType, action, xfdfCommand, comment, imageRemoteId, annotationIds });
    this.keep();
  }

  addField(field: BufferedEdits['fields'][number]) {
    this.fields.push(field);
    this.keep();
  }

  all = (): BufferedEdits => ({ changes: this.changes, fields: this.fields });

  private keep() {
    if (this.fileId) changePendingUpload(this.fileId, ({ record }) => ({ record, edits: this.all() }));
  }
}

/** Of the file that is open now. */
let current = new DeviceEdits();

export const currentEdits = () => current;

export function startEdits() {
  current = new DeviceEdits();
  return current;
}
