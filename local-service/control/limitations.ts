/**
 * What a service does that promises no more than it must. The app has to get by with each of them: real services needn't
 * be as kind as this one.
 */
export const limitations = [
  /** Nobody is told how a socket event went. */
  'confirmsNothing',
  /** What only this service and this app know of isn't read, stored or sent. */
  'bareFields',
  /** Empty texts and lists are null. */
  'emptyIsNull',
  'isoDates',
  /** Every live event comes twice. */
  'tellsTwice',
  /** A connection is nobody's until it says whose it is. */
  'waitsForName',
  /** Connections end with a farewell, after which the app's client doesn't come back by itself. */
  'endsConnections',
  /** Files are answered to the web app's own pages, not to frames inside them. */
  'ownPagesOnly',
  /** Of two changes to a mark the one that comes last holds, whatever its date. */
  'lastHolds',
] as const;
export type Limitation = (typeof limitations)[number];

/** Page numbers are counted, and repeated changes known, by nobody else. */
const extensionFields = new Set(['pageRevision', 'changeId', 'pageChange', 'pageChanges']);

export const withoutExtensionFields = <Payload>(payload: Payload): Payload =>
  payload && typeof payload === 'object'
    ? (Object.fromEntries(Object.entries(payload).filter(([name]) => !extensionFields.has(name))) as Payload)
    : payload;

const dates = new Set(['createdAt', 'lastAccess', 'lastLogin', 'lastModify']);

/** An answer's content with its fields written in the given ways. */
export function applyLimitations(value: unknown, isPlain: (way: Limitation) => boolean, name = ''): unknown {
  if (value === '' || (Array.isArray(value) && value.length === 0)) return isPlain('emptyIsNull') ? null : value;
  if (Array.isArray(value)) return value.map((each) => applyLimitations(each, isPlain));
  if (dates.has(name) && /^\d+$/.test(String(value)) && isPlain('isoDates'))
    return new Date(Number(value)).toISOString();
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, applyLimitations(each, isPlain, key)]));
}
