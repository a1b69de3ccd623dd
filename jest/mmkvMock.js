/** In-memory storage. As on a device, instances with the same id share their values. */
const instances = new Map();

function createMMKV({ id = 'default' } = {}) {
  if (!instances.has(id)) instances.set(id, new Map());
  const values = instances.get(id);
  const read = (key, type) => (typeof values.get(key) === type ? values.get(key) : undefined);
  return {
    set: (key, value) => void values.set(key, value),
    getString: (key) => read(key, 'string'),
    getBoolean: (key) => read(key, 'boolean'),
    getNumber: (key) => read(key, 'number'),
    contains: (key) => values.has(key),
    getAllKeys: () => [...values.keys()],
    remove: (key) => values.delete(key),
    clearAll: () => values.clear(),
  };
}

module.exports = { createMMKV };
