/** A copy that shares nothing with the original: server answers may be frozen or change in their cache. */
export function copyPlainData<Data>(data: Data): Data {
  if (Array.isArray(data)) return data.map(copyPlainData) as Data;
  if (data === null || typeof data !== 'object') return data;
  return Object.fromEntries(Object.entries(data).map(([key, value]) => [key, copyPlainData(value)])) as Data;
}
