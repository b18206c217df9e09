/*
 * Starts the service with defaults that the caller can override, prints its address and how the
 * sample riders sign in, and then waits for a signal to stop. Failures that the user can mend end
 * the process through `quit` with one message; others are thrown on to the caller. The greeting
 * comes after the start because it needs the running service's address, accounts and history.
 */
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { LOCAL_ZONE, sampleRiders } from './sample/sampleRiders';
import { readPublicHost } from './server/sharing';
import { type RunningService, type ServiceOptions, startService } from './startService';
import { isFullDisk, UnusableDataFile } from './store/Store';

const DATA_FILE = fileURLToPath(new URL('./data/velantor.sqlite', import.meta.url));

const NEW_DATA = `
  That folder is new. Have you used Velantor in another one before? Then stop it now, before you open the page, and put
  that one's service/data in its place. Otherwise devices may delete what they have.
`;

/** Serves the application on this machine and tells how to use it. */
export async function main(given: ServiceOptions & { readonly pageAddress?: string }): Promise<RunningService> {
  // Started in the background, it goes on when its terminal is closed, and then nothing can be printed.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});
  const publicHost = given.publicHost ? readPublicHost(given.publicHost) : undefined;
  // `undefined` means that no host was given, which is fine. `null` means that the given one could
  // not be read, so the start ends here.
  if (publicHost === null)
    return quit(`PUBLIC_HOST is "${given.publicHost}", but has to be a name such as bike.example.com.`);
  // `given` comes after the defaults, so its keys win. `publicHost` comes last, or the text as it
  // was given would replace the form that `readPublicHost` returned.
  const options = {
    dataFile: DATA_FILE,
    withHistory: true,
    riderZone: LOCAL_ZONE,
    zeroconf: {},
    log: console.log,
    // Called while the service runs, when its data file turns out to have been exchanged: the
    // process then ends with code 1.
    onExchange: ({ message }: UnusableDataFile) => quit(message),
    ...given,
    publicHost,
  };
  const service = await startService(options).catch((failure: NodeJS.ErrnoException) => {
    if (failure instanceof UnusableDataFile) return quit(failure.message);
    // The file could be opened, but the sample riders did not fit.
    if (isFullDisk(failure)) return quit(new UnusableDataFile(options.dataFile, failure).message);
    // Only a taken port is explained here. Any other failure keeps its stack trace by being thrown
    // on.
    if (failure.code !== 'EADDRINUSE') throw failure;
    return quit(`Port ${options.port} is in use, perhaps by Velantor itself. Set PORT to start it on another one.`);
  });
  console.log(`
  Velantor is ready:  ${given.pageAddress ?? service.address}${publicHost ? ` and, through your proxy, https://${publicHost}/` : ''}

  ${(await describeSampleRiders(service)).join('\n  ')}

  Press Ctrl+C to stop it. What riders change is kept in the folder ${dirname(options.dataFile)}
${service.data.history.isFirstRun ? NEW_DATA : ''}`);
  // The process exits only after the service has stopped. Each handler is registered once, so a
  // second Ctrl+C is no longer caught here and can end a stop that hangs.
  const stop = () => void service.stop().then(() => process.exit(0));
  process.once('SIGINT', stop);
  process.once('SIGTERM', stop);
  return service;
}

/**
 * Returns `never`, so that `return quit(...)` adds nothing to the types in `main`: after the
 * checks, `publicHost` is no longer null and `service` is a running one.
 */
function quit(reason: string): never {
  console.error(reason);
  process.exit(1);
}

/** A rider may have another name or password by now. */
function describeSampleRiders({ accounts, newPasswords }: RunningService): Promise<string[]> {
  // The lines are made concurrently, but `Promise.all` keeps them in the order of `sampleRiders`.
  const lines = sampleRiders.map(async ({ member: { Id }, password, about }) => {
    const signIn = `${about}: sign in as ${accounts.members.get(Id)!.Username} with the password`;
    // A password made at this start comes first. Otherwise the sample password is printed only if
    // it still fits the account.
    if (newPasswords.has(Id))
      return `${signIn} ${newPasswords.get(Id)} (it is new, and the next start makes another, unless you have signed in by then)`;
    return `${signIn} ${(await accounts.hasPassword(Id, password)) ? password : 'that you have set or were shown'}`;
  });
  return Promise.all(lines);
}
