import { formatToMb } from '@/services/fileNames';
import { DocService } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';

const MAX_AUTO_SYNC_MB = 20;

const isPdf = ({ mimeType }: DocumentDetail) => !!mimeType?.toLowerCase().includes('pdf');

/** The viewer saves PDFs: other files in a drive would change their kind. */
export const canSync = (document: DocumentDetail) =>
  (document.service === DocService.GOOGLE || document.service === DocService.DROPBOX) && isPdf(document);

/** Small enough to be written to the drive after every change. */
export const canAutoSync = (document: DocumentDetail) =>
  document.service === DocService.GOOGLE && isPdf(document) && formatToMb(document.size ?? 0) <= MAX_AUTO_SYNC_MB;
