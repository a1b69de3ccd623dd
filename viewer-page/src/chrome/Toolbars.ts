/*
 * Holds the available toolbars and the current one as signals. The app's list arrives with the
 * bridge's properties and replaces the old one when its content differs, but the initial toolbar
 * is applied only once. The user's choice goes through `choose`, which may wait for a confirmation
 * and then tells the app.
 */
import type { AnnotationToolbar, PageProperties } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import { Signal } from '../Signal';

interface Toolbar {
  id: string;
  name: string;
  icon: string;
  items: string[];
}

export const viewToolbarId = 'PDFCore_View';
export const redactToolbarId = 'CustomPDFCore_Redaction';

/** The app defines all toolbars except this one, which has no annotation tools. */
const viewToolbar: Toolbar = { id: viewToolbarId, name: 'View', icon: viewToolbarId, items: [] };

const asToolbar = (toolbar: AnnotationToolbar): Toolbar | undefined => {
  // Of the toolbars given only by name, just the view toolbar is known. Others are left out.
  if (typeof toolbar === 'string') return toolbar === viewToolbarId ? viewToolbar : undefined;
  const items = toolbar.items.flatMap((item) => (typeof item === 'string' ? [item] : []));
  return { ...toolbar, items };
};

export class Toolbars {
  readonly list = new Signal<Toolbar[]>([viewToolbar]);
  readonly current = new Signal<Toolbar>(viewToolbar);
  /** Returns true if the toolbar can change now. Otherwise, `leave` may be called after the user confirms. */
  confirmLeave: (leave: () => void) => boolean = () => true;
  private given?: AnnotationToolbar[];
  private hasStarted = false;

  constructor(private readonly bridge: AppBridge) {
    bridge.properties.watch((properties) => this.applyProperties(properties));
  }

  private applyProperties({ annotationToolbars, initialToolbar }: PageProperties) {
    // Compares the content, because an equal list can arrive as a new object.
    if (annotationToolbars && JSON.stringify(annotationToolbars) !== JSON.stringify(this.given)) {
      this.setToolbars(annotationToolbars);
    }
    // Later properties must not undo the user's choice. Until toolbars arrive, the initial one
    // can't be looked up.
    if (this.hasStarted || !annotationToolbars) return;
    this.hasStarted = true;
    this.current.value = this.find(initialToolbar) ?? this.current.value;
  }

  private find(id: string | undefined) {
    return this.list.value.find((toolbar) => toolbar.id === id);
  }

  /** Keeps the current toolbar selected if the new list contains it. */
  setToolbars(toolbars: AnnotationToolbar[]) {
    this.given = toolbars;
    const list = toolbars.flatMap((toolbar) => asToolbar(toolbar) ?? []);
    // Never empty, so that `list.value[0]` below exists.
    this.list.value = list.length > 0 ? list : [viewToolbar];
    this.current.value = this.find(this.current.value.id) ?? this.list.value[0];
  }

  choose(id: string) {
    const toolbar = this.find(id);
    if (!toolbar) return;
    // A function, so that `confirmLeave` can run it later.
    const change = () => {
      this.current.value = toolbar;
      this.bridge.emit('onCurrentToolbarChanged', { toolbar: id });
    };
    if (toolbar === this.current.value || this.confirmLeave(change)) change();
  }
}
