/*
 * Answers what devices ask about the survey after a ride: which one is due, which answers it
 * offers and where each would lead. A stored activity and a ride that was only just classified are
 * both brought into the form of a SurveyedRide, from which surveyOf picks the survey and stubsOf
 * builds the tree of answers. Classifications and answers that come in are stored first, and the
 * levels are updated after that.
 */
import {
  actionableWorkoutRecordMlClassificationTypes,
  type ProgressionId,
  RacePriority,
  type SurveyOptionKind,
  type SurveyWorkoutType,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { toNewerSurvey, toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { isIntroId, isTestId } from '@app/core/training/workoutIds';
import { surveyOptionsIn } from '../catalogue/optionTranslations';
import { type SurveyOption, surveyOptions } from '../catalogue/surveyOptions';
import { workoutCatalogue } from '../catalogue/workouts';
import { projectorFor, updateLevels } from '../levels/updateLevels';
import { DAY, integer, number, or, orNull, record, textId } from '../server/input';
import { found, type Resource, type ServiceRequest } from '../server/Resource';
import { settingsOf } from '../settings/settings';
import { storeChoice } from '../synchronisation/rows';
import { synchronised } from '../synchronisation/synchronised';
import { activitiesOf, type Activity, isRide } from '../tables/Activity';
import { answerArrivalsOf } from '../tables/arrivals';
import { countedWorkoutId, plannedActivitiesOf, plannedWorkoutId } from '../tables/PlannedActivity';
import { readRecording } from '../tables/Recording';
import {
  type Classification,
  classificationsOf,
  readSurveyResponse,
  surveyResponsesOf,
  validResponseOf,
} from '../tables/Survey';
import { classifyRide } from './classifyRide';

/** After this long a rider no longer remembers how a ride felt. */
const MEMORY = 3 * DAY;

/**
 * A ride without an FTP gets 0. For that classifyRide looks at no efforts of the zone, and does
 * not call the ride too hard.
 */
const readClassified = record({ id: textId, workoutId: orNull(integer()), ftp: or(number(0, 1e9), 0) });

/** A ride is classified during its cool-down, so it need not be stored yet. */
interface SurveyedRide {
  readonly id: string;
  readonly date: string;
  readonly workoutId: number | null;
  readonly outcome: Outcome;
  /** False for a ride that moves no level, whatever the answer. */
  readonly counts: boolean;
}

/**
 * An option goes out as id and stamp only, with its projections. Its full row comes from
 * v1/surveyoptions.
 */
interface Stub extends Pick<SurveyOption, 'id' | 'updated'> {
  readonly children: readonly Stub[];
  readonly projections: readonly { readonly id: ProgressionId; readonly value: number }[];
  readonly keyLevelProjections: Stub['projections'];
}

const workoutOf = (id: number | null | undefined) => (id ? workoutCatalogue().workouts.get(id) : undefined);

/**
 * The link is kept on the planned activity, not on the ride, so this looks through all of the
 * member's plans.
 */
const plannedFor = (request: ServiceRequest, { id }: Activity) =>
  plannedActivitiesOf(request)
    .all()
    .find(({ workoutRecordId }) => workoutRecordId === id);

/**
 * An outside ride passes without a classification, and counts even without power. An indoor ride
 * that nobody has classified is taken as not started, and it counts only if its average power is
 * above zero. Exclusion from the progression history overrules both.
 */
function toSurveyedRide(request: ServiceRequest, ride: Activity): SurveyedRide {
  const { id, dateTime: date, outsideInfo } = ride;
  return {
    id,
    date,
    workoutId: countedWorkoutId(ride, plannedFor(request, ride)),
    outcome: outsideInfo
      ? Outcome.OutsideWorkoutPass
      : (classificationsOf(request).get(id)?.type ?? Outcome.NotStarted),
    counts: !ride.excludeFromProgressionHistory && Boolean(outsideInfo ?? ride.averagePower),
  };
}

/** Null for a test, and for a ride that ended before its work began. */
function surveyOf({ workoutId, outcome }: SurveyedRide): SurveyWorkoutType | null {
  if (isTestId(workoutId) || !actionableWorkoutRecordMlClassificationTypes.includes(outcome)) return null;
  return toSurveyWorkoutType(workoutOf(workoutId)?.progressionId, outcome);
}

/** Tells where an answer would lead, in the zones that the ride moves. */
function projectionsOf(request: ServiceRequest, { id, date, workoutId, counts, ...ride }: SurveyedRide) {
  const { progressionId: zone, rungmark: level, type = 0 } = workoutOf(workoutId) ?? {};
  // Without a zone or a level there is nothing to project, but the survey is still offered, with
  // empty lists.
  if (!zone || !level) return () => ({ projections: [], keyLevelProjections: [] });
  const project = projectorFor(request, id);
  // Only the projection sees a ride that does not count as not started. The survey itself was
  // chosen by the real outcome.
  const scoredRide = {
    date,
    workoutRecordId: id,
    plannedActivityId: null,
    workout: { zone, level, type },
    outcome: counts ? ride.outcome : Outcome.NotStarted,
    keepScore: true,
  };
  // The projector is made once for the ride, and this runs for each option of the survey.
  return (answer: SurveyOptionKind) => {
    const ledger = project({ ...scoredRide, answer });
    // The ledger lists the ride's progression under the ride's own id. The lookup relies on that.
    const scored = ledger.progressions.find((progression) => progression.id === id)!;
    // The workout's own zone comes first, then the zones that it moves along with it.
    const moved = [scored, ...scored.secondaryProgressions];
    return {
      projections: moved.map(({ progressionId }) => ({
        id: progressionId,
        value: ledger.levels.get(progressionId)!.rungmark,
      })),
      keyLevelProjections: moved.map(({ progressionId, keyLevel }) => ({ id: progressionId, value: keyLevel })),
    };
  };
}

/** The answers that a ride's survey offers, each with the levels that it would lead to. */
function stubsOf(request: ServiceRequest, ride: SurveyedRide): Stub[] {
  const survey = surveyOf(ride);
  if (survey === null) return [];
  // Only the options change with this role. The type that findMissedSurvey reports remains the
  // older one.
  const hasNewerSurveys = request.accounts.members.get(request.memberId)?.Roles.includes('RidegradesV2EarlyAccess');
  const offered = hasNewerSurveys ? toNewerSurvey(survey) : survey;
  const options = surveyOptions.all().filter(({ type }) => type === offered);
  const project = projectionsOf(request, ride);
  // Top answers have null as their parent, and each call picks the options that name the given id.
  // The recursion ends at an option that no other names as its parent.
  const childrenOf = (parent: number | null): Stub[] =>
    options
      .filter(({ parentId }) => parentId === parent)
      .map(({ id, updated, kind }) => ({ id, updated, children: childrenOf(id), ...project(kind) }));
  return childrenOf(null);
}

/** Only the latest ride is asked about, and only until it is answered or dismissed. */
function findMissedSurvey(request: ServiceRequest) {
  // The dates are compared as texts, newest first, so they must all be written in the same
  // sortable form.
  const [latest] = activitiesOf(request)
    .all()
    .filter(isRide)
    .toSorted((a, b) => b.dateTime.localeCompare(a.dateTime));
  // If the latest ride is ruled out here or below, no older one takes its place.
  if (!latest || Date.now() - Date.parse(latest.dateTime) > MEMORY || isIntroId(latest.workoutId)) return null;
  const { id, dateTime: date, outsideInfo } = latest;
  // The setting holds the id of a single ride. That is enough, as only the latest is ever asked
  // about.
  if (validResponseOf(request, id) || settingsOf(request).get('dismissSurvey')?.value === id) return null;
  const ride = toSurveyedRide(request, latest);
  const workout = workoutOf(ride.workoutId);
  const type = surveyOf(ride);
  // An indoor ride needs a workout with a zone. An outside ride needs none.
  if (type === null || !(outsideInfo ?? workout?.progressionId)) return null;

  const planned = plannedFor(request, latest);
  const isRace = Boolean(planned && planned.racePriority !== RacePriority.None);
  // A race counts as having an associated workout even when its plan names none, and then the
  // plan's own name is given.
  return {
    id,
    type,
    date,
    name: outsideInfo?.workoutName ?? workout?.name ?? '',
    surveyOptions: stubsOf(request, ride),
    isOutside: outsideInfo !== null,
    isRace,
    hasAssociatedWorkout: isRace || plannedWorkoutId(planned) !== null,
    associatedWorkoutName: workoutOf(plannedWorkoutId(planned))?.name ?? planned?.name ?? null,
  };
}

/** What only the detection of an FTP asks for stays here. */
const toModel = ({ type, typeAsRidden, ...verdict }: Classification) => ({
  ...verdict,
  type: typeAsRidden ?? type,
  wasTooHard: undefined,
});

export const surveyResources: readonly Resource[] = [
  {
    ...synchronised('v1/classifications', classificationsOf, { toModel }),
    takesFiles: true,
    post: (request) => {
      const { id, workoutId, ftp } = readClassified(request.body);
      const recording = readRecording(request.body);
      const classification = classifyRide(request, id, recording, { workoutId, ftp });
      // By now the new verdict is in the table, and the answers are projected only after this.
      updateLevels(request);
      // The ride may not be stored yet, so the date falls back to the present and the power is
      // looked up in the recording: one second above zero is enough to count.
      const ride: SurveyedRide = {
        id,
        workoutId,
        date: activitiesOf(request).get(id)?.dateTime ?? new Date().toISOString(),
        outcome: classification.type,
        counts: recording.seconds.some(([, watts]) => watts),
      };
      // The two parts can differ for a ride cut short at full power: toModel gives typeAsRidden, a
      // pass, as its type, while the survey is the one for CutShort.
      return { body: { ...toModel(classification), surveyOptions: stubsOf(request, ride) } };
    },
  },
  synchronised('v1/surveyoptions', () => surveyOptions),
  synchronised('v1/surveyoptions/:locale', ({ parameters }) => surveyOptionsIn(parameters.locale!)),
  {
    ...synchronised('v1/surveyresponses', surveyResponsesOf),
    put: (request) => {
      const responses = surveyResponsesOf(request);
      const sent = readSurveyResponse(request.body);
      // Must be read before storeChoice, which may overwrite the row.
      const before = responses.get(sent.id);
      const response = storeChoice(responses, sent, request.body);
      // The arrival is the server's time, while the stamp on the response is the time of the
      // choice. Say an answer chosen at 10:00 arrives at 12:00, when one from 11:00 is already
      // stored: storeChoice gives back the stored one, the option is the same as before, and no
      // arrival is noted. The same holds for an answer that is sent twice.
      if (response.surveyOptionId !== before?.surveyOptionId)
        answerArrivalsOf(request).set(response.id, new Date().toISOString());
      updateLevels(request);
      return { body: response };
    },
  },
  {
    path: 'v1/surveyresponses/options/:ride',
    // Unlike the post of a classification, this works from the stored ride and its stored verdict.
    get: (request) => {
      const ride = found(activitiesOf(request).get(request.parameters.ride!), 'ride');
      return { body: stubsOf(request, toSurveyedRide(request, ride)) };
    },
  },
  { path: 'v1/surveyresponses/check', get: (request) => ({ body: findMissedSurvey(request) }) },
];
