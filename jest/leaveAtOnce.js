// Clearing up the memory of many test files takes a worker longer than the half second after which it counts as stuck.
// Ended in this way, it leaves that to the system.
process.on('beforeExit', () => process.exit());
