/*
 * Holds the name of the open panel in one signal, so opening a panel replaces another and toggling
 * the open one closes it.
 */
import { Signal } from '../Signal';

type PanelName = 'search' | 'lists' | 'pages';

/** Keeps at most one panel open. */
export class Panels {
  readonly current = new Signal<PanelName | undefined>(undefined);

  open(name: PanelName) {
    this.current.value = name;
  }

  toggle(name: PanelName) {
    this.current.value = this.current.value === name ? undefined : name;
  }

  close() {
    this.current.value = undefined;
  }
}
