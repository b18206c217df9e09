// Spares a tired rider on a red or yellow day. The README states the rules.

import { ActivityType, DayColor, OpenType, ProgressionId, StressEstimateType } from '@app/core/enumerations';
import { mapify } from '@app/core/tools/collections';
import { activitiesOf } from '../../activities/Activity';
import { colorOn } from '../../calendar/dayColors';
import { addDays, todayOf } from '../../calendar/days';
import { planWorkout } from '../../calendar/plannedActivities';
import type { PlannedActivity } from '../../calendar/PlannedActivity';
import { workoutCatalogue } from '../../catalogue/workouts';
import type { ServiceRequest } from '../../server/Resource';
import { settingsOf } from '../../settings/settings';
import type { Unstamped } from '../../synchronisation/rows';
import { overriding, type Proposal } from '../changePlan';
import type { Basis } from '../CustomPlan';
import { isRide } from '../draftPlan';
import { easyRide } from '../rides';
import type { OpenSession } from './adaptLevels';

const REST_DAY = {
  type: ActivityType.Rest,
  name: 'Rest Day',
  notes: null,
  workoutId: null,
  originalWorkoutId: null,
  openType: OpenType.None,
  duration: 0,
  distance: null,
  stressEstimateType: StressEstimateType.None,
  stressEstimateValue: 0,
} satisfies Partial<PlannedActivity>;

/** The proposal with what the colours of today and tomorrow call for. `since` is the instant after which news counts. */
export function easeDays(
  request: ServiceRequest,
  open: readonly OpenSession[],
  proposal: Proposal,
  { since, basis }: { readonly since: string; readonly basis: Basis },
): Proposal {
  if (settingsOf(request).get('isDlEnabled')?.value === false) return proposal;
  const saved = mapify(proposal.saved, ({ id }) => id);
  const rides = activitiesOf(request).all();
  const hasRidden = rides.some(({ dateTime }) => dateTime > since);
  const isNews = ({ session, stored }: OpenSession) =>
    hasRidden || saved.has(stored.id) || (stored.date !== session.date && stored.updated > since);
  const isKept = ({ stored }: OpenSession) => !proposal.deleted.some(({ id }) => id === stored.id);

  const changesOn = (day: string): Proposal => {
    const due = open
      .filter((each) => each.stored.date === day && isNews(each) && isKept(each))
      .map(({ session, stored }) => ({ session, stored, next: saved.get(stored.id) ?? stored }))
      .filter(({ next }) => next.type !== ActivityType.Rest);
    const [first, ...others] = due;
    const color = first ? colorOn(request, day) : DayColor.Green;
    if (first && color === DayColor.Red)
      return { saved: [{ ...first.next, ...REST_DAY }], deleted: others.map(({ stored }) => stored) };
    const hard = due.filter(
      ({ session, next }) => color === DayColor.Yellow && isRide(session) && session.isHard && !isEndurance(next),
    );
    const lighten = ({ session, next }: (typeof due)[number]) => ({
      ...next,
      ...planWorkout(easyRide({ day: session.day ?? 0, minutes: next.duration / 60 }, basis).workout),
      openType: OpenType.None,
      originalWorkoutId: null,
    });
    return { saved: hard.map(lighten), deleted: [] };
  };

  const today = todayOf(request);
  const eased = [today, addDays(today, 1)].map(changesOn).find((changes) => changes.saved.length > 0);
  return eased ? overriding(proposal, eased) : proposal;
}

const isEndurance = ({ workoutId }: Unstamped<PlannedActivity>) =>
  workoutCatalogue().workouts.get(workoutId ?? 0)?.progressionId === ProgressionId.Endurance;
