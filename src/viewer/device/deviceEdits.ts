import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';

/** A change of the annotations in a file that the service doesn't know yet. */
export type BufferedChange = Pick<
  EmittedChange,
  'annotationType' | 'action' | 'xfdfCommand' | 'comment' | 'imageRemoteId'
> & { annotationIds: string[] };

interface BufferedField {
  annotationId: string;
  xfdf: string;
}

export interface BufferedEdits {
  changes: BufferedChange[];
  fields: BufferedField[];
}

const idsIn = ({ action, xfdfCommand = '' }: EmittedChange) =>
  action === AnnotationEvent.DELETE
    ? PDFCore.getDeletedIdsFromXfdf(xfdfCommand)
    : [PDFCore.getAttributeFromXfdf(xfdfCommand, 'name')];

const read = <Entry>(key: StorageKey): Entry[] => JSON.parse(LocalStorageService.getString(key) || '[]');

/** Edits that wait with their file, for a run of the app that was interrupted. */
export const readStoredEdits = (): BufferedEdits => ({
  changes: read(StorageKey.dataAnnotationUploadBackground),
  fields: read(StorageKey.dataFormFieldUploadBackground),
});

export function storeEdits({ changes, fields }: BufferedEdits) {
  LocalStorageService.save(StorageKey.dataAnnotationUploadBackground, JSON.stringify(changes));
  LocalStorageService.save(StorageKey.dataFormFieldUploadBackground, JSON.stringify(fields));
}

/** What somebody does with an open file of the device, until it can be told to the service. */
export class DeviceEdits implements BufferedEdits {
  changes: BufferedChange[] = [];
  readonly fields: BufferedField[] = [];
  /** Their file waits in the device's records, so they are kept beside it. */
  isKept = false;

  get isEmpty() {
    return this.changes.length === 0 && this.fields.length === 0;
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

  addField(field: BufferedField) {
    this.fields.push(field);
    this.keep();
  }

  private keep() {
    if (this.isKept) storeEdits(this);
  }
}

/** Of the file that is open now. */
let current = new DeviceEdits();

export const currentEdits = () => current;

export function startEdits() {
  current = new DeviceEdits();
  return current;
}
