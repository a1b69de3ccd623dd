import { PDFCore } from '@/xfdf/pdfCore';
import type { NativeEvent } from './messages';

type Call = (operation: string, ...given: unknown[]) => Promise<unknown>;

// Outlives the view: a reload replaces it, and the new one asks whether to go on redacting.
let wasRedactingAtReload = false;

/** What the bridge keeps about an open document while the page behind it comes and goes. */
export class ViewerMemory {
  private currentToolbar = '';
  /** The last command of each annotation that passed since the document was opened. */
  private readonly commands = new Map<string, string>();

  hear(event: NativeEvent) {
    if ('onCurrentToolbarChanged' in event) this.currentToolbar = event.toolbar;
    if ('onExportAnnotationCommand' in event) this.keep(event.xfdfCommand);
  }

  /** Passes a call on. `hasRestarted`: the system ended the page, and the present one knows only what the app imports. */
  async pass(call: Call, hasRestarted: boolean, operation: string, ...given: unknown[]) {
    if (operation === 'onShowReloadDocumentNotice') wasRedactingAtReload = this.currentToolbar.includes('Redact');
    if (operation === 'setIsRedactionMode' && !wasRedactingAtReload) return undefined;
    const isFirstImport = operation.endsWith('InitUndoRedoProperties') || given[3] === true;
    if (operation === 'importAnnotationCommand' && !isFirstImport) (given[0] as string[]).forEach(this.keep, this);
    if (operation === 'resetAnnotations') for (const id of given[0] as string[]) this.commands.delete(id);

    const result = await call(operation, ...given);
    if (hasRestarted && isFirstImport && operation.startsWith('importAnnotationCommand')) {
      // The app's list may be older than what was drawn since.
      await call('importAnnotationCommand', [...new Set(this.commands.values())], false);
    }
    return result;
  }

  private keep(xfdf: string) {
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
