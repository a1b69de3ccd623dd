// Running timers, such as the engine's idle timeout, would keep the Jest process from exiting.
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
