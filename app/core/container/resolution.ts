import type { Container } from './Container';
import { type Identifier, identifierName } from './Token';

/** One service being built: where its collaborators come from, and who asked for it. */
export interface Resolution {
  readonly container: Container;
  readonly service: Identifier<unknown>;
  readonly binding: object | null;
  /** The container keeps the service for as long as it lives itself. */
  readonly isKept: boolean;
  readonly parent: Resolution | null;
}

let current: Resolution | null = null;

export function currentResolution(): Resolution | null {
  return current;
}

export function resolveWithin<T>(resolution: Resolution | null, create: () => T): T {
  const outer = current;
  current = resolution;
  try {
    return create();
  } finally {
    current = outer;
  }
}

/** "CalendarView > PlanService > HttpClient", from the service that was asked for first. */
export function describeChain(resolution: Resolution | null): string {
  const names: string[] = [];
  for (let step = resolution; step; step = step.parent) names.unshift(identifierName(step.service));
  return names.join(' > ');
}

export class ResolutionError extends Error {
  override readonly name = 'ResolutionError';
}
