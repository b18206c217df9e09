import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { LOCAL_ZONE, sampleRiders } from './sample/sampleRiders';
import { type RunningService, type ServiceOptions, startService } from './startService';
import { UnusableDataFile } from './store/Store';

const DATA_FILE = fileURLToPath(new URL('./data/velantor.sqlite', import.meta.url));

/** Serves the application on this machine and tells how to use it. */
export async function main(given: ServiceOptions & { readonly pageAddress?: string }): Promise<RunningService> {
  const options = {
    dataFile: DATA_FILE,
    withHistory: true,
    riderZone: LOCAL_ZONE,
    zeroconf: {},
    log: console.log,
    ...given,
  };
  const service = await startService(options).catch((failure: NodeJS.ErrnoException) => {
    if (failure instanceof UnusableDataFile) console.error(failure.message);
    else if (failure.code === 'EADDRINUSE')
      console.error(`Port ${options.port} is in use, perhaps by Velantor itself. Set PORT to start it on another one.`);
    else throw failure;
    process.exit(1);
  });
  console.log(`
  Velantor is ready:  ${given.pageAddress ?? service.address}${options.publicHost ? ` and, through your proxy, https://${options.publicHost}/` : ''}

  ${(await describeSampleRiders(service)).join('\n  ')}

  Press Ctrl+C to stop it. What riders change is kept in the folder ${dirname(options.dataFile)}
`);
  const stop = () => void service.stop().then(() => process.exit(0));
  process.once('SIGINT', stop);
  process.once('SIGTERM', stop);
  return service;
}

/** A rider may have another name or password by now. */
function describeSampleRiders({ accounts, newPasswords }: RunningService): Promise<string[]> {
  const lines = sampleRiders.map(async ({ member: { Id }, password, about }) => {
    const signIn = `${about}: sign in as ${accounts.members.get(Id)!.Username} with the password`;
    if (newPasswords.has(Id)) return `${signIn} ${newPasswords.get(Id)} (it is new, and shown only this once)`;
    return `${signIn} ${(await accounts.hasPassword(Id, password)) ? password : 'that you have set or were shown'}`;
  });
  return Promise.all(lines);
}
