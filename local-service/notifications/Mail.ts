import type { Fate } from '../control/Fate';

/** Mail goes no further than the log, where a person or a test can read it. */
export class Mail {
  /** Where the links lead; set as soon as the service listens. */
  origin = 'http://localhost';

  constructor(private readonly fate: Fate) {}

  /** Every mail has a link into the app. Gives it. */
  send(to: string, subject: string, path: string, content: object = {}): string {
    const link = `${this.origin}${path}`;
    this.fate.log({ kind: 'mail', name: subject, user: to, input: { ...content, link }, status: 200 });
    return link;
  }
}
