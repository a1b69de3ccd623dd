import type { FaultInjector } from '../control/FaultInjector';

/** Writes mails to the log instead of sending them, so that testers and tests can read them. */
export class Mail {
  /** Base URL of links. Set once the service listens. */
  origin = 'http://localhost';

  constructor(private readonly faults: FaultInjector) {}

  /** Returns the link to the app that the mail contains. */
  send(to: string, subject: string, path: string, content: object = {}): string {
    const link = `${this.origin}${path}`;
    this.faults.log({ kind: 'mail', name: subject, user: to, input: { ...content, link }, status: 200 });
    return link;
  }
}
