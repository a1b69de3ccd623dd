import { formatToMb } from '@/services/texts/fileNames';
import { DocService } from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';

const MAX_AUTO_SYNC_MB = 20;

const isPdf = ({ mimeType }: DocumentDetail) => !!mimeType?.toLowerCase().includes('pdf');

/** The viewer saves only PDFs. Writing one over another type of file would change that file's type. */
export const canSync = (document: DocumentDetail) =>
  (document.service === DocService.GOOGLE || document.service === DocService.DROPBOX) && isPdf(document);

/** True if the file is small enough to be written to the drive after every change. */
export const canAutoSync = (document: DocumentDetail) =>
  document.service === DocService.GOOGLE && isPdf(document) && formatToMb(document.size ?? 0) <= MAX_AUTO_SYNC_MB;
