import { Crashlog } from '@/services/crashlog';
import type { DocumentDetail } from '@/state/document/documentState';
import type { ViewerSession } from '../ViewerSession';

/** The open document as a file, with everything drawn in it; nothing when the viewer can't give one. */
export async function saveFile({ viewer }: ViewerSession, { name = '' }: DocumentDetail) {
  try {
    const uri = await viewer.current?.saveDocument();
    return uri ? { uri, name, type: 'application/pdf' } : undefined;
  } catch (error) {
    Crashlog.reportError(error);
    return undefined;
  }
}
