/*
 * Shows one message at a time and hides it after a delay.
 */
import { Signal } from './Signal';

const shownMilliseconds = 4000;

export class Toasts {
  readonly text = new Signal('');
  private timer = 0;

  show(text: string) {
    this.text.value = text;
    // Otherwise the previous message's timer would hide this one early.
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.hide(), shownMilliseconds);
  }

  hide() {
    this.text.value = '';
  }
}
