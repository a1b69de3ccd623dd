import { Crashlog } from '@/services/errors/crashlog';
import type { DocumentDetail } from '@/state/document/documentState';
import type { OpenViewer } from '../session/OpenViewer';

/** Saves the open document with its annotations. Resolves to undefined if the viewer can't save it. */
export async function saveFile(viewer: OpenViewer, { name = '' }: DocumentDetail) {
  try {
    const uri = await viewer.current?.saveDocument();
    return uri ? { uri, name, type: 'application/pdf' } : undefined;
  } catch (error) {
    Crashlog.reportError(error);
    return undefined;
  }
}
