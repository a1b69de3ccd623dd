import type { Folder, Notification, Organization, Person, StoredDocument, Team } from './records';

/**
 * In-memory data of one running service. `clear` empties the maps in place, because other objects keep references to
 * them.
 */
export class Database {
  readonly people = new Map<string, Person>();
  readonly organizations = new Map<string, Organization>();
  readonly teams = new Map<string, Team>();
  readonly folders = new Map<string, Folder>();
  readonly documents = new Map<string, StoredDocument>();
  /** Lets old links report that a document was deleted, rather than that it never existed. */
  readonly deletedDocuments = new Set<string>();
  readonly notifications = new Map<string, Notification>();
  /** Number of copies that each user made per day. */
  readonly copies = new Map<string, number>();
  private readonly byEmail = new Map<string, string>();
  private lastId = 0;

  /**
   * Returns 24 hexadecimal digits, the format that the app expects. Ids are numbered, so that seeded data always has
   * the same ids.
   */
  newId(): string {
    this.lastId += 1;
    return `65f0a1b2c3d4${this.lastId.toString(16).padStart(12, '0')}`;
  }

  addPerson(person: Person) {
    this.people.set(person._id, person);
    this.byEmail.set(person.email.toLowerCase(), person._id);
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
