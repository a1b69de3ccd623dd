/*
 * Starts the service from its settings, then prints its address and the accounts to sign in with,
 * or exits with code 1 if starting fails.
 */
import { Service } from './Service';
import { readSettings } from './settings';

const networkWarning =
  'Careful: everybody in your network can reach it too, sign in as these people and read what you upload.';

async function start() {
  const service = new Service(readSettings());
  const url = await service.listen();
  console.log(`Tavix is running: ${url}`);
  if (service.settings.isOpenToNetwork) console.log(networkWarning);
  console.log('\nSign in as (the password is always "tavix"):');
  for (const { email, about } of service.database.people.values()) {
    // People without an about text are left out of the list.
    if (about) console.log(`  ${email.padEnd(36)} ${about}`);
  }
}

start().catch((error: NodeJS.ErrnoException & { port?: number }) => {
  // Node sets this code when another process already listens on the port.
  const isTaken = error.code === 'EADDRINUSE';
  console.error(isTaken ? `Port ${error.port} is taken. The setting PORT chooses another one.` : error);
  process.exit(1);
});
