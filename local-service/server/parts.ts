/*
 * Names the parts that make up one running service and lets each function declare just those it
 * uses. A function that takes `Parts<'world' | 'live'>` accepts any object with these two, so it
 * doesn't depend on the rest. All imports are types, so this module loads none of the parts at
 * runtime and can't cause import cycles.
 */
import type { Socket as Connection } from 'socket.io';
import type { Sessions } from '../account/Sessions';
import type { SignedTokens } from '../account/SignedTokens';
import type { CloudAccounts } from '../cloud/CloudAccounts';
import type { CloudDrives } from '../cloud/CloudDrives';
import type { Fate } from '../control/Fate';
import type { RemoteConfiguration } from '../control/RemoteConfiguration';
import type { Mail } from '../notifications/Mail';
import type { PushMessages } from '../notifications/PushMessages';
import type { Settings } from '../settings';
import type { Storage } from '../storage/Storage';
import type { World } from '../world/World';
import type { LiveEvents } from './LiveEvents';

export type RoomMessage = { sender?: Connection; toAll?: boolean };

/** What others use of the live connections, which themselves use nearly all parts. */
interface OpenApps {
  tellPerson(personId: string, event: string, payload: unknown, exceptSessionId?: string): void;
  tellRoom(documentId: string, event: string, payload: unknown, message?: RoomMessage): void;
  list(): { personId?: string; documentIds: string[] }[];
  cut(personId?: string): void;
}

/** What one running service consists of. */
export type AllParts = {
  settings: Settings;
  world: World;
  live: LiveEvents;
  push: PushMessages;
  fate: Fate;
  mail: Mail;
  remoteConfiguration: RemoteConfiguration;
  signedTokens: SignedTokens;
  cloudAccounts: CloudAccounts;
  cloudDrives: CloudDrives;
  sessions: Sessions;
  storage: Storage;
  sockets: OpenApps;
  /**
   * Narrowed to `cut`, so the other parts can't rely on anything else of the GraphQL server.
   */
  graphql: Pick<OpenApps, 'cut'>;
  reset(): void;
};

/**
 * Derived from the keys, so a part added to `AllParts` can be named in `Parts` at once.
 */
export type PartName = keyof AllParts;

/** `Parts<'world' | 'live'>`: the parts that a function uses, by their names. */
export type Parts<Name extends PartName> = Pick<AllParts, Name>;
