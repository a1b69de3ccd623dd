// What a test file leaves running (saving the store, the engine's last half minute) would keep its process from ending.
const timers = new Set();

for (const name of ['setTimeout', 'setInterval']) {
  const begin = global[name];
  const beginNoted = (...given) => {
    const timer = begin(...given);
    timers.add(timer);
    return timer;
  };
  global[name] = Object.assign(beginNoted, begin);
}

afterAll(() => {
  for (const timer of timers) clearTimeout(timer);
});
