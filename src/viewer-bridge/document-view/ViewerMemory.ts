import { PDFCore } from '@/xfdf/pdfCore';
import type { NativeEvent } from './messages';
import { webOrigin } from './webOrigin';

type Call = (operation: string, ...given: unknown[]) => Promise<unknown>;

/** They tell the page where pictures lie. */
const imageOperations = ['getImageSignedUrls', 'saveSignature', 'setStampImageData', 'setStampImageDataCustom'];

// Outlives the view: a reload replaces it, and the new one asks whether to go on redacting.
let wasRedactingAtReload = false;

/** What the bridge keeps about an open document while the page behind it comes and goes. */
export class ViewerMemory {
  private currentToolbar = '';
  /** The last command of each annotation that passed since the document was opened. */
  private readonly commands = new Map<string, string>();

  /** Where the pictures lie that the page was told of. */
  private readonly imageOrigins = new Set<string | undefined>();

  recordEvent(event: NativeEvent) {
    if ('onCurrentToolbarChanged' in event) this.currentToolbar = event.toolbar;
    if ('onExportAnnotationCommand' in event) this.recordCommand(event.xfdfCommand);
  }

  /** Whether pictures of this document lie there. A file that got hold of the page could ask for any address. */
  isImageOfDocument(address: string, document: string) {
    const origin = webOrigin(address);
    return origin !== undefined && (origin === webOrigin(document) || this.imageOrigins.has(origin));
  }

  /** Passes a call on. `hasRestarted`: the system ended the page, and the present one knows only what the app imports. */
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

    const result = await call(operation, ...given);
    if (hasRestarted && isFirstImport && operation.startsWith('importAnnotationCommand')) {
      // The app's list may be older than what was drawn since.
      await call('importAnnotationCommand', [...new Set(this.commands.values())], false);
    }
    return result;
  }

  private recordCommand(xfdf: string) {
    const ids = PDFCore.isDeleteXfdfCommand(xfdf)
      ? PDFCore.getDeletedIdsFromXfdf(xfdf)
      : [PDFCore.getAttributeFromXfdf(xfdf, 'name')];
    for (const id of ids) {
      // The latest goes to the end, so that the order of the map is the order of the changes.
      this.commands.delete(id);
      this.commands.set(id, xfdf);
    }
  }
}
