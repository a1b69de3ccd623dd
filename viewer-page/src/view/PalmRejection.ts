const pointerEvents = ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const;

/**
 * While a pen is down, nothing else touches the viewer, because users rest their hand on the screen as they write. A pen
 * also cancels what touches have begun, like systems that recognize palms themselves.
 */
export class PalmRejection {
  isPenDown = false;
  /** The latest event of each touch. */
  private readonly touches = new Map<number, PointerEvent>();
  private isScrolling = false;

  constructor(private readonly scroller: HTMLElement) {
    // In the capture phase, so that no other listener gets the event first.
    for (const type of pointerEvents) window.addEventListener(type, (event) => this.filter(event), true);
    for (const type of ['touchend', 'touchcancel'] as const) {
      window.addEventListener(type, ({ touches }) => (this.isScrolling &&= touches.length > 0), true);
    }
  }

  private filter(event: PointerEvent) {
    const isOver = event.type === 'pointerup' || event.type === 'pointercancel';
    if (event.pointerType === 'pen') {
      // A pen that hovers was lifted, perhaps outside the viewer.
      this.setPenDown(!isOver && event.buttons !== 0);
      return;
    }
    if (this.isPenDown) event.stopImmediatePropagation();
    if (event.pointerType !== 'touch') return;
    if (isOver) this.touches.delete(event.pointerId);
    else this.touches.set(event.pointerId, event);
    // The browser cancels a pointer when it starts to scroll.
    if (event.type === 'pointercancel' && event.isTrusted) this.isScrolling = true;
  }

  private setPenDown(isPenDown: boolean) {
    if (isPenDown === this.isPenDown) return;
    this.cancelTouches();
    this.isPenDown = isPenDown;
    // Stops the scrolling, which would distort what the pen draws.
    if (this.isScrolling) this.scroller.style.overflow = isPenDown ? 'hidden' : '';
  }

  /** Ends drawing, selecting and whatever else touches have begun. */
  cancelTouches() {
    for (const event of this.touches.values()) event.target?.dispatchEvent(new PointerEvent('pointercancel', event));
  }
}
