/*
 * Types that let the server's services use each other without depending on the whole set. One
 * record maps each service name to its type, and a helper picks entries from it by name, so a
 * function that asks for `Services<'database'>` accepts any object with at least that entry.
 * Nothing here exists at run time, so these imports can't cause import cycles.
 */
import type { Socket as Connection } from 'socket.io';
import type { ReceivedPayload } from '@/services/socket/eventPayloads';
import type { Sessions } from '../account/Sessions';
import type { SignedTokens } from '../account/SignedTokens';
import type { CloudAccounts } from '../cloud/CloudAccounts';
import type { CloudDrives } from '../cloud/CloudDrives';
import type { FaultInjector } from '../control/FaultInjector';
import type { RemoteConfiguration } from '../control/RemoteConfiguration';
import type { Database } from '../database/Database';
import type { Mail } from '../notifications/Mail';
import type { PushMessages } from '../notifications/PushMessages';
import type { Settings } from '../settings';
import type { Storage } from '../storage/Storage';
import type { LiveEvents } from './LiveEvents';

export type RoomMessage = { sender?: Connection; toAll?: boolean };

/** The part of `Sockets` that other services use. An interface avoids a circular import. */
interface LiveConnections {
  emitToUser<Event extends string>(
    personId: string,
    event: Event,
    payload: ReceivedPayload<Event>,
    exceptSessionId?: string,
  ): void;
  emitToRoom<Event extends string>(
    documentId: string,
    event: Event,
    payload: ReceivedPayload<Event>,
    message?: RoomMessage,
  ): void;
  list(): { personId?: string; documentIds: string[] }[];
  closeConnections(personId?: string): void;
}

export type AllServices = {
  settings: Settings;
  database: Database;
  live: LiveEvents;
  push: PushMessages;
  faults: FaultInjector;
  mail: Mail;
  remoteConfiguration: RemoteConfiguration;
  signedTokens: SignedTokens;
  cloudAccounts: CloudAccounts;
  cloudDrives: CloudDrives;
  sessions: Sessions;
  storage: Storage;
  sockets: LiveConnections;
  /**
   * Narrowed to one method, so code that reaches GraphQL through this record can close its
   * connections and do nothing else with it.
   */
  graphql: Pick<LiveConnections, 'closeConnections'>;
  reset(): void;
};

/**
 * Follows the keys of `AllServices`, so a misspelled name in `Services<...>` is a type error.
 */
export type ServiceName = keyof AllServices;

/** Picks services by name, for example `Services<'database' | 'live'>`. */
export type Services<Name extends ServiceName> = Pick<AllServices, Name>;
