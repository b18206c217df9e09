/*
 * Saves through the web service that a planned activity has gained or lost a ride, then brings the
 * local traces of that match into line. `updateActivityMatch` does the work, and both removal
 * methods end in it with a null ride. The order matters: the service must accept the change before
 * the level record is rewritten, the ride's waiting match is dropped and the level history is
 * reloaded. A rejected request therefore skips all three.
 */
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { IPlannedActivityServiceType } from '../calendar/IPlannedActivityService';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { ICyclingRungmarksHistoryServiceType } from '../levels/CyclingRungmarksHistoryService';
import { mapServerRideLevelModelToApp, type ServerRideLevelModel } from '../levels/RidegradeEndpoint';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { IWorkoutRecordServiceType } from '../rides/WorkoutRecordService';
import { ICalendarRecurrenceServiceType } from './CalendarRecurrenceService';
import { CalendarSchedulingService } from './CalendarSchedulingService';
import { rematchLevelRecord } from './levelRecord';
import { SeriesChanges } from './SeriesChanges';
import { UnsentRideMatches } from './UnsentRideMatches';
import { UpdateSelection } from './UpdateSelection';

interface MatchOptions {
  /** The activity loses the ride. */
  readonly isUnmatch?: boolean;
  /** The ride's level record follows the match. */
  readonly appliesLevels?: boolean;
}

/** Matches completed rides with planned activities, through the web service. */
export class RideMatchingService {
  static readonly singleton = true;

  constructor(
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly series = inject(SeriesChanges),
    private readonly unsent = inject(UnsentRideMatches),
    private readonly members = inject(MemberService),
    private readonly recurrences = inject(ICalendarRecurrenceServiceType),
    private readonly planned = inject(IPlannedActivityServiceType),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly levelHistory = inject(ICyclingRungmarksHistoryServiceType),
    private readonly context = inject(DbContext),
    private readonly logger = inject(ITaggedLoggerType, 'CalendarSchedulingService'),
  ) {}

  /** An occurrence of a series becomes a single activity. The web service takes the ride from the activity that has it. */
  async updateActivityMatch(
    activity: PlannedActivity,
    rideId: string | null,
    { isUnmatch = false, appliesLevels = false }: MatchOptions = {},
  ): Promise<void> {
    // With a null `rideId`, this is the ride that the activity is about to lose. It is needed
    // below to forget that ride's waiting match.
    const ride = rideId ?? activity.workoutRecordId;
    const known = activity.toJS();
    // An unmatch clears the ride even when `rideId` is given. The id then only tells whose level
    // record and waiting match are concerned.
    const matched = { ...known, workoutRecordId: isUnmatch ? null : rideId, isManualComplete: false };
    if (activity.isRecurring) await this.series.refresh(activity, UpdateSelection.ThisOnly);
    // Undefined when the activity belongs to no series, which selects the plain update below.
    // Otherwise the series goes out without this occurrence, in one change with the activity's own
    // row, so that the day is not left in both.
    const rest = this.recurrences.seriesOf(activity)?.excluding(activity.recurrenceIndex ?? 0);
    const { UpdatedRungmarks: levels } = await (rest
      ? this.scheduling.changeSeries({ series: [rest], edit: { row: matched, known } })
      : this.scheduling.addOrUpdatePlannedActivity(matched, known));
    // A null `rideId` never gets here, so the two removal methods leave the level record as it is.
    if (rideId && levels && appliesLevels && this.members.roles.has(Roles.RidegradesV2EarlyAccess)) {
      // The match is saved even if this fails. The next synchronisation fetches the level record too.
      await this.rewriteLevelRecord(rideId, levels, isUnmatch).catch((failure: unknown) =>
        this.logger.log('There was a problem in the onUpdateActvityMatch callback: ', failure),
      );
    }
    // Only after the request has succeeded: if it rejects, the match stays among the unsent ones.
    if (ride) await this.unsent.forget(ride);
    await this.levelHistory.reload({});
  }

  removeRideAssociationByActivity(activity: PlannedActivity): Promise<void> {
    return this.updateActivityMatch(activity, null);
  }

  async removeRideAssociationByRideId(rideId: string): Promise<void> {
    // The search below sees only the loaded list, so loading comes first. A ride that no listed
    // activity has ends without a request.
    await this.planned.load();
    const matched = this.planned.entityList.find(({ workoutRecordId }) => workoutRecordId === rideId);
    if (matched) await this.removeRideAssociationByActivity(matched);
  }

  private async rewriteLevelRecord(rideId: string, levels: ServerRideLevelModel, isUnmatch: boolean): Promise<void> {
    const ride = await this.rides.get(rideId);
    const record = await this.context.activityProgressions.get(rideId);
    // Without both the ride and its stored level record there is nothing to rewrite, and none is
    // created.
    if (!ride || !record) return;
    // The last argument is true only when an outside ride is unmatched. An indoor ride, or any new
    // match, passes false.
    const rewritten = rematchLevelRecord(record, mapServerRideLevelModelToApp(levels), isUnmatch && ride.isOutside);
    await this.context.activityProgressions.save(rewritten);
  }
}
