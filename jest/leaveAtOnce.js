// A worker that no longer listens to Jest has nothing left to do. Clearing up after many test files would take it longer than
// the half second after which it counts as stuck.
process.on('removeListener', (event) => event === 'message' && process.exit());
