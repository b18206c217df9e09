/*
 * Finds the resource for a requested path and, separately, the handler for a method. The
 * constructor orders the resources once, and `find` returns the first whose pattern fits, together
 * with its decoded parameters.
 */
import type { Handler, Method, Resource } from './Resource';

export interface Route {
  readonly resource: Resource;
  readonly parameters: Readonly<Record<string, string>>;
}

/** Fixed paths come before those with named parts. */
export class Router {
  private readonly resources: readonly Resource[];

  constructor(resources: readonly Resource[]) {
    this.resources = resources.toSorted((a, b) => Number(a.path.includes(':')) - Number(b.path.includes(':')));
  }

  find(path: string): Route | null {
    const parts = path.split('/');
    for (const resource of this.resources) {
      const parameters = match(resource.path.split('/'), parts);
      if (parameters) return { resource, parameters };
    }
    return null;
  }
}

export function findHandler(resource: Resource, method: string): Handler | undefined {
  const name = method.toLowerCase() as Method;
  // HEAD falls back to the GET handler; any other method without a handler gives undefined.
  return resource[name] ?? (name === 'head' ? resource.get : undefined);
}

function match(pattern: readonly string[], parts: readonly string[]): Record<string, string> | null {
  if (pattern.length !== parts.length) return null;
  const parameters: Record<string, string> = {};
  for (const [position, expected] of pattern.entries()) {
    const part = parts[position]!;
    // Decoding comes after the split, so an encoded slash stays inside its parameter and cannot
    // add a part.
    if (expected.startsWith(':')) parameters[expected.slice(1)] = decodeURIComponent(part);
    else if (expected !== part) return null;
  }
  return parameters;
}
