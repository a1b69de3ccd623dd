// Many timers run on after a test, such as those of sockets and of the PDF engine's cache. They would keep the Jest
// process from exiting for up to 45 seconds. Neither Jest nor Node can list them, so this file notes and ends them.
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
