// @vitest-environment document
import type { Slot } from '@app/slots/slot';
import { test } from 'vitest';
import { rootRoutes } from '../navigator/rootRoutes';
import { bindSlots } from './bindSlots';

const LOADING_ALL_SCREENS = 120_000;

/**
 * A slot is a callable component that also carries `bindTo`; this tells it from the other exports
 * of the slot modules.
 */
const isSlot = (value: unknown): value is Slot<object> => typeof value === 'function' && 'bindTo' in value;
const modules = import.meta.glob<object>(['../../slots/**/*.{ts,tsx}', '!**/*.test.*'], { eager: true });
const slots = Object.values(modules).flatMap(Object.values).filter(isSlot);

test('every slot is bound, and every slot and route loads', { timeout: LOADING_ALL_SCREENS }, async () => {
  bindSlots();
  // Preloading one after another makes the first slot that cannot load end the test with its own
  // error.
  for (const slot of slots) await slot.preload();
  for (const { component } of rootRoutes) await component.preload?.();
});
