import type { Fate } from '../control/Fate';

/** Mail goes no further than the log, where a person or a test can read it. */
export class Mail {
  constructor(private readonly fate: Fate) {}

  send(to: string, subject: string, content: object) {
    this.fate.log({ kind: 'mail', name: subject, user: to, input: content, status: 200 });
  }
}
