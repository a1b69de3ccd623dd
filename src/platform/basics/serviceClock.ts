import { Listeners } from './listeners';

/**
 * Tells the time by the service's clock. That of a device can be wrong by days. Changes need the right time: the later
 * of two wins for all users, and the service rejects dates in the future.
 */
class ServiceClock {
  private readonly listeners = new Listeners();
  private milliseconds = 0;

  /** How far the service's clock is ahead of this device, in milliseconds. 0 until it is known. */
  get difference() {
    return this.milliseconds;
  }

  set difference(milliseconds: number) {
    if (milliseconds === this.milliseconds) return;
    this.milliseconds = milliseconds;
    this.listeners.emit();
  }

  readonly onChange = this.listeners.add;

  now() {
    return Date.now() + this.difference;
  }

  /**
   * Reads the `Date` header of a response, which every web server sends. Browsers hide it from other origins, unless
   * the service exposes it; the difference then stays as it is. `sentAt` is the device's time of the request.
   */
  adjust(date: string | null, sentAt: number) {
    const time = Date.parse(date ?? '');
    if (Number.isNaN(time)) return;
    // The header has whole seconds and was written between request and response. Within that range, keep the known
    // difference, so that the clock doesn't jump back and forth.
    this.difference = Math.min(Math.max(this.difference, time - Date.now()), time + 1000 - sentAt);
  }
}

export const serviceClock = new ServiceClock();
