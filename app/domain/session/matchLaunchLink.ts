/** The path is the first segment of the link. */
export const LAUNCH_LINK_ROUTES = [
  { path: 'career', route: 'career', isTopLevel: true },
  { path: 'ondeck', route: 'ondeck', isTopLevel: true },
  { path: 'calendar', route: 'calendar', isTopLevel: true },
  { path: 'workouts', route: 'workouts', isTopLevel: true },
  { path: 'devices', route: 'devices', isTopLevel: true },
  { path: 'account', route: 'account', isTopLevel: true },
  { path: 'workoutPlayer', route: 'workout-player', isTopLevel: false },
] as const;

export type LinkedSection = Extract<(typeof LAUNCH_LINK_ROUTES)[number], { isTopLevel: true }>['route'];

export interface LinkedWorkout {
  readonly id: number;
  readonly plannedActivityId?: string;
}

/** A top-level route replaces the whole stack, instead of lying on top of it. */
export type LaunchLinkMatch =
  | { readonly route: LinkedSection; readonly isTopLevel: true }
  | { readonly route: 'workout-player'; readonly isTopLevel: false; readonly params: LinkedWorkout };

const LINK = /^velantor:\/\/([^?]+)(?:\?([^?]*))?/;
const WHOLE_NUMBER = /^\d{1,15}$/;
const ID = /^[a-z\d-]{1,64}$/i;

/**
 * The screen that a link means. Anybody can make a link, so nothing of it reaches a screen but the ids that the screen
 * expects.
 */
export function matchLaunchLink(link: string): LaunchLinkMatch | null {
  const [, path = '', query = ''] = LINK.exec(link) ?? [];
  const [first = '', second = ''] = path.trim().split('/');
  const entry = LAUNCH_LINK_ROUTES.find((candidate) => candidate.path.toLowerCase() === first.toLowerCase());
  const given = parseLaunchLinkQuery(query);
  if (!entry || !given) return null;
  if (entry.isTopLevel) return { route: entry.route, isTopLevel: true };
  if (!WHOLE_NUMBER.test(second)) return null;
  const id = Number(second);
  const plannedActivityId = String(given['plannedActivityId'] ?? '');
  return {
    route: entry.route,
    isTopLevel: false,
    params: ID.test(plannedActivityId) ? { id, plannedActivityId } : { id },
  };
}

/** The link as it may be logged: its query, fragment and user part can hold secrets. */
export function routeOfLink(link: string): string {
  return link.replace(/\/\/[^/?#]*@/, '//').replace(/[?#].*/s, '');
}

/** Null where the text is no valid query. */
export function parseLaunchLinkQuery(query: string): Record<string, string | number> | null {
  const pairs = query
    .replace(/^\?/, '')
    .split('&')
    .filter(Boolean)
    .map((piece) => piece.split('='));
  try {
    const decoded = pairs.map(
      ([name = '', value = '']) => [decodeURIComponent(name), decodeURIComponent(value)] as const,
    );
    return Object.fromEntries(decoded.map(([name, value]) => [name, WHOLE_NUMBER.test(value) ? Number(value) : value]));
  } catch {
    return null;
  }
}
