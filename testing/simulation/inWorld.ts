import type { Chance } from '@service/sample/Chance';
import { vi } from 'vitest';
import { SimulatedService } from './SimulatedService';
import { World } from './World';

/** Makes a world with a web service, and ends both afterwards. What the application writes to the console is dropped. */
export async function inWorld<Result>(
  chance: Chance,
  data: Uint8Array | undefined,
  live: (world: World, service: SimulatedService) => Promise<Result>,
): Promise<Result> {
  const levels = ['debug', 'info', 'log', 'warn', 'error'] as const;
  const consoles = levels.map((level) => vi.spyOn(console, level).mockReturnValue());
  const world = new World(() => chance.id());
  try {
    return await live(world, await SimulatedService.start(data));
  } finally {
    world.end();
    for (const spy of consoles) spy.mockRestore();
  }
}
