/*
 * Wraps PDF bytes, without copying them, as a named file.
 */
import type { PageFile } from '@/viewer-bridge/document-view/messages';

export const pdfFile = (bytes: ArrayBuffer, name = 'document.pdf'): PageFile => ({
  kind: 'file',
  name,
  mimeType: 'application/pdf',
  bytes,
});
