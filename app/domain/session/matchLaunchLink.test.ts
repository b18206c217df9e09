import { expect, it } from 'vitest';
import { routeOfLink, matchLaunchLink } from './matchLaunchLink';

it.each([
  ['velantor://calendar', 'calendar', undefined],
  ['velantor://Career/anything', 'career', undefined],
  ['velantor://account/?x=1', 'account', undefined],
  ['velantor://workoutPlayer/123?plannedActivityId=7', 'workout-player', { id: 123, plannedActivityId: '7' }],
  [
    'velantor://workoutPlayer/123?plannedActivityId=1f3b-07',
    'workout-player',
    { id: 123, plannedActivityId: '1f3b-07' },
  ],
  [
    'velantor://workoutPlayer/123?id=../secrets&shouldMockRide=true&plannedActivityId=a%2Fb',
    'workout-player',
    { id: 123 },
  ],
])('%s opens %s', (link, route, params) => {
  expect(matchLaunchLink(link)).toEqual({ route, params, isTopLevel: expect.any(Boolean) });
});

it.each([
  'VELANTOR://career',
  'velantor://',
  'velantor://  ',
  'velantor://careers',
  'https://career',
  'velantor://workoutPlayer',
  'velantor://workoutPlayer/..%2Fsecrets',
  'velantor://workoutPlayer/1?a=%',
])('%s opens nothing', (link) => {
  expect(matchLaunchLink(link)).toBeNull();
});

it.each(['velantor://login?user=robin&pw=hill', 'velantor://login#hill', 'velantor://robin:hill@login'])(
  'keeps only the route of %s for the log',
  (link) => {
    expect(routeOfLink(link)).toBe('velantor://login');
  },
);
