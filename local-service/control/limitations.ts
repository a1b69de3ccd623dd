/** Limitations of real backends that the app has to cope with. By default, the local service has none of them. */
export const limitations = [
  /** Socket events aren't acknowledged. */
  'confirmsNothing',
  /** The fields in `extensionFields` are ignored and never sent. */
  'bareFields',
  /** Empty strings and arrays are null. */
  'emptyIsNull',
  'isoDates',
  /** Live events are sent twice. */
  'tellsTwice',
  /** Connections are anonymous until the app sends `addUserToRoom`. */
  'waitsForName',
  /**
   * The server closes connections with a disconnect packet, after which Socket.IO clients don't reconnect by
   * themselves.
   */
  'endsConnections',
  /** CORS allows downloads for the web app's own pages, but not for the sandboxed viewer. */
  'ownPagesOnly',
  /** The last change of an annotation to arrive wins, whatever its date. */
  'lastHolds',
] as const;
export type Limitation = (typeof limitations)[number];

/** Fields that other backends don't know. They identify page revisions and repeated changes. */
const extensionFields = new Set(['pageRevision', 'changeId', 'pageChange', 'pageChanges']);

export const withoutExtensionFields = <Payload>(payload: Payload): Payload =>
  payload && typeof payload === 'object'
    ? (Object.fromEntries(Object.entries(payload).filter(([name]) => !extensionFields.has(name))) as Payload)
    : payload;

const dates = new Set(['createdAt', 'lastAccess', 'lastLogin', 'lastModify']);

/** Returns the response with the active limitations applied to its fields. */
export function applyLimitations(value: unknown, isPlain: (way: Limitation) => boolean, name = ''): unknown {
  if (value === '' || (Array.isArray(value) && value.length === 0)) return isPlain('emptyIsNull') ? null : value;
  if (Array.isArray(value)) return value.map((each) => applyLimitations(each, isPlain));
  if (dates.has(name) && /^\d+$/.test(String(value)) && isPlain('isoDates'))
    return new Date(Number(value)).toISOString();
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, applyLimitations(each, isPlain, key)]));
}
