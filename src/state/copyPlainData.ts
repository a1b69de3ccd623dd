/** Returns a deep copy. Server responses may be frozen, or change in the GraphQL client's cache. */
export function copyPlainData<Data>(data: Data): Data {
  if (Array.isArray(data)) return data.map(copyPlainData) as Data;
  if (data === null || typeof data !== 'object') return data;
  return Object.fromEntries(Object.entries(data).map(([key, value]) => [key, copyPlainData(value)])) as Data;
}
