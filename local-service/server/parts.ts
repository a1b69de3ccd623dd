import type { Sessions } from '../account/Sessions';
import type { SignedTokens } from '../account/SignedTokens';
import type { CloudAccounts } from '../cloud/CloudAccounts';
import type { CloudDrives } from '../cloud/CloudDrives';
import type { Fate } from '../control/Fate';
import type { RemoteConfiguration } from '../control/RemoteConfiguration';
import type { Mail } from '../notifications/Mail';
import type { PushMessages } from '../notifications/PushMessages';
import type { Sockets } from '../rooms/Sockets';
import type { Settings } from '../settings';
import type { Storage } from '../storage/Storage';
import type { World } from '../world/World';
import type { GraphQLServer } from './graphqlServer';
import type { LiveEvents } from './LiveEvents';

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
  sockets: Sockets;
  graphql: GraphQLServer;
  reset(): void;
};

export type PartName = keyof AllParts;

/** `Parts<'world' | 'live'>`: the parts that a function uses, by their names. */
export type Parts<Name extends PartName> = Pick<AllParts, Name>;
