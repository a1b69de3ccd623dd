import { Signal } from './Signal';

const shownMilliseconds = 4000;
/** For what is said beside a dialog of the app, which is read first. */
export const longToastMilliseconds = 12_000;

/** Short words at the lower edge, gone by themselves. */
export class Toasts {
  readonly text = new Signal('');
  private timer = 0;

  show(text: string, milliseconds = shownMilliseconds) {
    this.text.value = text;
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.hide(), milliseconds);
  }

  hide() {
    this.text.value = '';
  }
}
