import { PageEndedError } from '@/platform/webViews/pageConnection';
import { PDFCore } from '@/xfdf/pdfCore';
import type { NativeEvent } from './messages';
import { webOrigin } from './webOrigin';

type Call = (operation: string, ...given: unknown[]) => Promise<unknown>;

/** Operations whose arguments contain image URLs. */
const imageOperations = ['getImageSignedUrls', 'saveSignature', 'setStampImageData', 'setStampImageDataCustom'];

// Global, because a reload replaces the view. The new one needs to know whether to resume redaction.
let wasRedactingAtReload = false;

/** Data about the open document that the viewer page loses when the system restarts it. */
export class ViewerMemory {
  private currentToolbar = '';
  /** The last command of each annotation since the document was opened. */
  private readonly commands = new Map<string, string>();

  /** Origins of the image URLs that were sent to the page. */
  private readonly imageOrigins = new Set<string | undefined>();

  recordEvent(event: NativeEvent) {
    if ('onCurrentToolbarChanged' in event) this.currentToolbar = event.toolbar;
    if ('onExportAnnotationCommand' in event) this.recordCommand(event.xfdfCommand);
  }

  /** True if the URL can belong to an image of the document. A malicious file could make the page request any URL. */
  isImageOfDocument(url: string, document: string) {
    const origin = webOrigin(url);
    return origin !== undefined && (origin === webOrigin(document) || this.imageOrigins.has(origin));
  }

  /**
   * Forwards a call to the page. `hasRestarted` means that the system ended the page, and the new one only knows what
   * the app imports.
   */
  async forwardCall(call: Call, hasRestarted: boolean, operation: string, ...given: unknown[]) {
    if (operation === 'onShowReloadDocumentNotice') wasRedactingAtReload = this.currentToolbar.includes('Redact');
    if (operation === 'setIsRedactionMode' && !wasRedactingAtReload) return undefined;
    if (imageOperations.includes(operation)) {
      const texts = given.flatMap((value) => (value && typeof value === 'object' ? Object.values(value) : value));
      for (const text of texts) this.imageOrigins.add(webOrigin(String(text)));
    }
    const isFirstImport = operation.endsWith('InitUndoRedoProperties') || given[3] === true;
    if (operation === 'importAnnotationCommand' && !isFirstImport)
      (given[0] as string[]).forEach(this.recordCommand, this);
    if (operation === 'resetAnnotations') for (const id of given[0] as string[]) this.commands.delete(id);

    const result = await call(operation, ...given).catch((error) => {
      // The other operations change only what the page shows. The next page gets that from the app.
      if (error instanceof PageEndedError && operation !== 'applyRedaction') return undefined;
      throw error;
    });
    if (hasRestarted && isFirstImport && operation.startsWith('importAnnotationCommand')) {
      // The app's list may lack later changes, so import those again.
      await call('importAnnotationCommand', [...new Set(this.commands.values())], false);
    }
    return result;
  }

  private recordCommand(xfdf: string) {
    const ids = PDFCore.isDeleteXfdfCommand(xfdf)
      ? PDFCore.getDeletedIdsFromXfdf(xfdf)
      : [PDFCore.getAttributeFromXfdf(xfdf, 'name')];
    for (const id of ids) {
      // Deletes the entry first, so that the map is in the order of the changes.
      this.commands.delete(id);
      this.commands.set(id, xfdf);
    }
  }
}
