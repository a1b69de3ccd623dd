/*
 * Describes the payloads of socket events once, as tables of field names and types, and uses them
 * both for compiling and at runtime. `PayloadOf` and `ReceivedPayload` derive TypeScript types
 * from the tables, while `readPayload` checks an incoming payload against the fields that
 * `fieldsOfReceived` finds for its event. A change to a table therefore changes the types and, for
 * received events, the check too.
 */
import { replaceNulls } from '@/platform/basics/replaceNulls';

/**
 * Maps the names used in the tables to TypeScript types. `hasType` has to understand the same
 * names: one that `typeof` doesn't return needs a branch of its own there.
 */
interface FieldTypes {
  string: string;
  number: number;
  boolean: boolean;
  object: Record<string, unknown>;
  'string[]': string[];
}

type FieldType = keyof FieldTypes;

/** "?" marks fields that may be null or missing. Fields that the app doesn't read aren't listed. */
type Fields = Record<string, FieldType | `${FieldType}?`>;

type Optional<Type extends FieldType> = `${Type}?`;

/**
 * Turns a table into an object type: `{ roomId: 'string', pageRevision: 'number?' }` becomes `{
 * roomId: string; pageRevision?: number }`. The first half keeps the names without a "?", since
 * mapping a key to `never` drops it, and the second half keeps the rest as optional.
 */
export type PayloadOf<Listed extends Fields> = {
  [Name in keyof Listed as Listed[Name] extends FieldType ? Name : never]: FieldTypes[Listed[Name] & FieldType];
} & {
  [Name in keyof Listed as Listed[Name] extends FieldType ? never : Name]?: Listed[Name] extends Optional<infer Type>
    ? FieldTypes[Type]
    : never;
};

/**
 * Shared by the sent and the received event, which add different IDs for the document. `as const`
 * keeps the literal types that `PayloadOf` needs; a plain `Fields` annotation would widen them.
 */
const annotationChange = {
  annotationId: 'string',
  xfdf: 'string',
  annotationAction: 'string?',
  changeId: 'string?',
  pageRevision: 'number?',
} as const satisfies Fields;

const pageChange = {
  type: 'string',
  option: 'object?',
  changeId: 'string?',
  pageRevision: 'number?',
  totalPages: 'number?',
  deletedAnnotIds: 'string[]?',
} as const satisfies Fields;

/**
 * Every field is optional, so even an empty payload passes for these events. Their handlers can't
 * count on any of the fields.
 */
const access = { userId: 'string?', linkType: 'string?', type: 'string?' } as const satisfies Fields;

const team = {
  type: 'string?',
  userId: 'string?',
  targetOrgId: 'string?',
  teamId: 'string?',
  teamName: 'string?',
  members: 'string[]?',
} as const satisfies Fields;

const comment = { documentId: 'string', annotationId: 'string' } as const satisfies Fields;

/** Socket events that the app sends, with their payloads. */
export const sentEvents = {
  addUserToRoom: {},
  userLogin: {},
  connection: { roomId: 'string', pageRevision: 'number?' },
  annotationChanged: { ...annotationChange, roomId: 'string', imageRemoteId: 'string?' },
  sendManipulationChanged: { ...pageChange, roomId: 'string' },
  statusSyncFileToS3: { roomId: 'string', isSyncing: 'boolean', isFailed: 'boolean?' },
  startMergingDocument: { documentId: 'string' },
  mergedDocument: { documentId: 'string', totalPages: 'number', pageRevision: 'number?' },
  updatedTextContent: { documentId: 'string', pageRevision: 'number?' },
  updateDocument: { roomId: 'string', type: 'string', name: 'string?' },
  toggleAutoSync: { documentId: 'string', enableGoogleSync: 'boolean' },
  requestAutoSync: { documentId: 'string', remoteId: 'string' },
  responseAutoSync: { documentId: 'string', remoteId: 'string', dataSync: 'object', fileVersions: 'string[]?' },
  sharePermission: { type: 'string', documentId: 'string', id: 'string', linkType: 'string?' },
  changeShareSetting: { documentId: 'string' },
  addNewSignature: { encodeSignature: 'string' },
  sendMentionEmail: { ...comment, comment: 'string?', taggedUsers: 'string[]' },
  sendEmailReplyComment: {
    ...comment,
    commenter: 'object',
    time: 'string',
    comment: 'string',
    ownerComment: 'string',
    commenterEmails: 'string[]',
    annotation: 'object',
    replyContent: 'string',
  },
  sendEmailCommentDoc: { ...comment, comment: 'string' },
} as const satisfies Record<string, Fields>;

/** Socket events that the app receives, with their payloads. Events without fields aren't listed. */
const receivedEvents = {
  annotationChanged: { ...annotationChange, documentId: 'string' },
  manipulationChanged: { ...pageChange, roomId: 'string?', userId: 'string?' },
  statusSyncFileToS3: { roomId: 'string?', isSyncing: 'boolean?', isFailed: 'boolean?' },
  mergedDocument: { totalPages: 'number?', pageRevision: 'number?' },
  updatedTextContent: { pageRevision: 'number?' },
  googleSync: {
    type: 'string?',
    allowSync: 'boolean?',
    dataSync: 'object?',
    enableGoogleSync: 'boolean?',
    fileVersions: 'string[]?',
  },
  updatePermission: access,
  removeFromShareList: access,
  removeDocument: access,
  removeOrgMember: access,
  changeTeamRole: access,
  removeTeamMember: access,
  changeShareSetting: { userIds: 'string[]?' },
  updateTeam: team,
  deleteTeam: team,
} as const satisfies Record<string, Fields>;

/** Some event names end in a hyphen and a document ID. */
export const fieldsOfReceived = (event: string): Fields | undefined =>
  (receivedEvents as Partial<Record<string, Fields>>)[event.split('-')[0]];

/**
 * The counterpart of `fieldsOfReceived` for the compiler: it also cuts the name at the first
 * hyphen, so `updateTeam-42` gets the payload of `updateTeam`. Both must cut in the same way, or
 * the type would differ from what was checked. Events that aren't listed give `unknown`.
 */
export type ReceivedPayload<Event extends string> = Event extends `${infer Name}-${string}`
  ? ReceivedPayload<Name>
  : Event extends keyof typeof receivedEvents
    ? PayloadOf<(typeof receivedEvents)[Event]>
    : unknown;

/**
 * `typeof` returns "object" for null and arrays too, so both are excluded here.
 */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Expects the type without its "?". An empty array passes as `string[]`.
 */
function hasType(value: unknown, type: string): boolean {
  if (type === 'string[]') return Array.isArray(value) && value.every((each) => typeof each === 'string');
  return type === 'object' ? isRecord(value) : typeof value === type;
}

/** Returns the payload, or undefined if a listed field is missing or has the wrong type. */
export function readPayload(fields: Fields, payload: unknown): Record<string, unknown> | undefined {
  // A missing payload counts as an empty object. It is valid if all fields of the event are
  // optional and fails if one is required.
  if (!isRecord(payload ?? {})) return undefined;
  // `hasType` refuses null for every type, so nulls are replaced before the check.
  const given = replaceNulls((payload ?? {}) as Record<string, unknown>);
  // For `pageRevision: 'number?'`, a missing value passes because of the "?", 3 passes as a number
  // and "3" makes the whole payload invalid. A missing `roomId: 'string'` does so too.
  const isValid = Object.entries(fields).every(([name, type]) =>
    given[name] === undefined ? type.endsWith('?') : hasType(given[name], type.replace('?', '')),
  );
  // Fields that aren't listed are neither checked nor removed, so they reach the caller as they
  // are.
  return isValid ? given : undefined;
}
