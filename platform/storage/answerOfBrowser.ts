import { StorageUnavailable } from './StorageUnavailable';

/** Longer than a busy phone needs to open its storage, in milliseconds. */
const PATIENCE = 20_000;

/** Fails when the browser neither grants nor refuses what it was asked for. */
export function answerOfBrowser<Answer>(asking: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new StorageUnavailable('silent')), PATIENCE);
    asking.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
