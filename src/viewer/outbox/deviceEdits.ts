import type { EmittedChange } from '@/viewer-bridge/ViewerContext';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import type { EmittingViewer } from '../session/OpenViewer';
import type { BufferedChange, BufferedEdits } from './bufferedEdits';
import { changePendingUpload, findPendingUpload } from './pendingUploads';
import { findUnopened, keepEdits } from './unopenedFiles';

const idsIn = ({ action, xfdfCommand = '' }: EmittedChange) =>
  action === AnnotationEvent.DELETE
    ? PDFCore.getDeletedIdsFromXfdf(xfdfCommand)
    : [PDFCore.getAttributeFromXfdf(xfdfCommand, 'name')];

/**
 * Buffers the edits in a local file until it has been uploaded, and stores them with it on the device. If the app ends,
 * they are restored together with the file.
 */
export class DeviceEdits {
  private changes: BufferedChange[];
  private readonly fields: BufferedEdits['fields'];
  /** ID of the pending upload. Until there is one, the edits are stored with the unopened file. */
  fileId?: string;

  constructor(private readonly path = '') {
    const { changes, fields } = findUnopened(path)?.edits ?? { changes: [], fields: [] };
    this.changes = changes;
    this.fields = fields;
  }

  get isEmpty() {
    return this.changes.length === 0 && this.fields.length === 0;
  }

  /** The file's pending upload, if any. */
  get record() {
    return findPendingUpload(this.fileId)?.record;
  }

  /** True if the edits exist only in the open viewer. */
  get wouldBeLost() {
    return !this.isEmpty && !this.record && !findUnopened(this.path);
  }

  /** Of several changes to one annotation, only the last one is kept. */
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
    const edits = this.all();
    if (this.fileId) changePendingUpload(this.fileId, ({ record }) => ({ record, edits }));
    else keepEdits(this.path, edits);
  }
}

const editsByViewer = new WeakMap<EmittingViewer, DeviceEdits>();

/** The edits of the file that is open in a viewer. */
export function editsOf(viewer: EmittingViewer) {
  const edits = editsByViewer.get(viewer) ?? new DeviceEdits(viewer.document.signedUrl);
  editsByViewer.set(viewer, edits);
  return edits;
}
