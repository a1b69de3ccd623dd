// A worker that no longer listens to Jest has nothing left to do. Clearing up after many test files would take it longer than
// the half second after which it counts as stuck. It hangs up first: Jest writes to a worker that ended on an open line.
process.on('removeListener', (event) => {
  if (event !== 'message') return;
  process.once('disconnect', () => process.exit());
  process.disconnect();
});
