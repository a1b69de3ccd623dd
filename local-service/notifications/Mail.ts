import type { FaultInjector } from '../control/FaultInjector';

/** Mail goes no further than the log, where a person or a test can read it. */
export class Mail {
  /** Where the links lead; set as soon as the service listens. */
  origin = 'http://localhost';

  constructor(private readonly faults: FaultInjector) {}

  /** Every mail has a link into the app. Gives it. */
  send(to: string, subject: string, path: string, content: object = {}): string {
    const link = `${this.origin}${path}`;
    this.faults.log({ kind: 'mail', name: subject, user: to, input: { ...content, link }, status: 200 });
    return link;
  }
}
