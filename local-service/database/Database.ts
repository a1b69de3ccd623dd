import type { Folder, Notification, Organization, Person, StoredDocument, Team } from './records';

/**
 * Everything that this service knows. Each running service has a world of its own, so that tests can run several in one
 * process; `clear` empties it in place, since the parts of the service hold on to it.
 */
export class Database {
  readonly people = new Map<string, Person>();
  readonly organizations = new Map<string, Organization>();
  readonly teams = new Map<string, Team>();
  readonly folders = new Map<string, Folder>();
  readonly documents = new Map<string, StoredDocument>();
  /** Kept so that an old link can say that the document was deleted, not that it never was. */
  readonly deletedDocuments = new Set<string>();
  readonly notifications = new Map<string, Notification>();
  /** Copies made, by person and day. */
  readonly copies = new Map<string, number>();
  private readonly byEmail = new Map<string, string>();
  private lastId = 0;

  /** 24 hexadecimal digits, as the app expects of an id; counted, so that the same seed has the same ids. */
  newId(): string {
    this.lastId += 1;
    return `65f0a1b2c3d4${this.lastId.toString(16).padStart(12, '0')}`;
  }

  addPerson(person: Person) {
    this.people.set(person._id, person);
    this.byEmail.set(person.email.toLowerCase(), person._id);
  }

  removePerson(person: Person) {
    this.people.delete(person._id);
    this.byEmail.delete(person.email.toLowerCase());
  }

  personByEmail(email: string): Person | undefined {
    return this.people.get(this.byEmail.get(email.trim().toLowerCase()) ?? '');
  }

  clear() {
    for (const held of [
      this.people,
      this.organizations,
      this.teams,
      this.folders,
      this.documents,
      this.deletedDocuments,
      this.notifications,
      this.copies,
      this.byEmail,
    ]) {
      held.clear();
    }
    this.lastId = 0;
  }
}
