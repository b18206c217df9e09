import { fileURLToPath } from 'node:url';
import { sampleRiders } from './sample/sampleRiders';
import { type RunningService, type ServiceOptions, startService } from './startService';

const DATA_FILE = fileURLToPath(new URL('./data/velantor.jsonl', import.meta.url));

/** Serves the application on this machine and tells how to use it. */
export async function main(given: ServiceOptions): Promise<RunningService> {
  const options = { dataFile: DATA_FILE, log: console.log, ...given };
  const service = await startService(options).catch((failure: NodeJS.ErrnoException) => {
    if (failure.code !== 'EADDRINUSE') throw failure;
    console.error(`Port ${options.port} is in use, perhaps by Velantor itself. Set PORT to start it on another one.`);
    process.exit(1);
  });
  console.log(`
  Velantor is ready:  ${service.address}

  ${await describeSampleRider(service)}

  Press Ctrl+C to stop it. What riders change is kept in ${options.dataFile}
`);
  const stop = () => void service.stop().then(() => process.exit(0));
  process.once('SIGINT', stop);
  process.once('SIGTERM', stop);
  return service;
}

/** The rider may have another name or password by now. */
async function describeSampleRider({ accounts }: RunningService): Promise<string> {
  const { member, password } = sampleRiders[0]!;
  const { Username } = accounts.members.get(member.Id)!;
  const isUnchanged = await accounts.hasPassword(member.Id, password);
  return `Sign in as ${Username} with the password ${isUnchanged ? password : 'that you have chosen'}`;
}
