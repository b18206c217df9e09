export type RouteParameters = Record<string, string | number>;

interface LaunchLinkRoute {
  /** The first segment of the link's path. */
  readonly path: string;
  readonly route: string;
  /** Replaces the whole stack, instead of lying on top of it. */
  readonly isTopLevel: boolean;
  /** The path's next segment, which must be a whole number. */
  readonly segment?: string;
  /** The ids that the route takes from the link's query. */
  readonly query?: readonly string[];
}

export const LAUNCH_LINK_ROUTES: readonly LaunchLinkRoute[] = [
  { path: 'career', route: 'career', isTopLevel: true },
  { path: 'ondeck', route: 'ondeck', isTopLevel: true },
  { path: 'calendar', route: 'calendar', isTopLevel: true },
  { path: 'workouts', route: 'workouts', isTopLevel: true },
  { path: 'devices', route: 'devices', isTopLevel: true },
  { path: 'account', route: 'account', isTopLevel: true },
  { path: 'workoutPlayer', route: 'workout-player', isTopLevel: false, segment: 'id', query: ['plannedActivityId'] },
];

export interface LaunchLinkMatch {
  readonly route: string;
  readonly isTopLevel: boolean;
  readonly params: RouteParameters;
}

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
  if (!entry || (entry.segment && !WHOLE_NUMBER.test(second))) return null;
  const params: RouteParameters = entry.segment ? { [entry.segment]: Number(second) } : {};
  const given = parseLaunchLinkQuery(query);
  if (!given) return null;
  for (const name of entry.query ?? []) {
    const value = given[name];
    if (value !== undefined && ID.test(String(value))) params[name] = value;
  }
  return { route: entry.route, isTopLevel: entry.isTopLevel, params };
}

/** The link as it may be logged: its query, fragment and user part can hold secrets. */
export function routeOfLink(link: string): string {
  return link.replace(/\/\/[^/?#]*@/, '//').replace(/[?#].*/s, '');
}

/** Null where the text is no valid query. */
export function parseLaunchLinkQuery(query: string): RouteParameters | null {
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
