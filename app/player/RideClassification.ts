import type { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import type { IWorkoutClassificationService, SharedTickData } from '@app/domain/surveys/IWorkoutClassificationService';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { RecordedRide } from './recording/RidePersistence';

/** Asks once for the classification of a ride: when it reaches its cool-down, or when it ends before that. */
export class RideClassification {
  private wasRequested = false;

  constructor(
    private readonly ride: RecordedRide,
    private readonly tickData: SharedTickData,
    private readonly service: IWorkoutClassificationService,
    private readonly memberService: Pick<MemberService, 'current'>,
  ) {}

  /** The request goes out during the cool-down, so that the answer is there when the survey opens. */
  onTickPlayed(tick: number, course: CourseReader): void {
    const { guid, workout, course: loaded } = this.ride.initResult;
    if (this.wasRequested || workout.isTest || loaded.isFreeRide) return;
    if (!course.isInExtendableCooldownInterval(tick)) return;
    this.queue();
    void this.service.classifyQueuedRideData(guid);
  }

  /** Only queues the request. The survey after the ride sends it. */
  onWorkoutCompleted(): void {
    const { workout, course } = this.ride.initResult;
    if (this.wasRequested || workout.isTest) return;
    if (course.isFreeRide && !this.memberService.current?.hasRole(Roles.RidegradesV2EarlyAccess)) return;
    this.queue(true);
  }

  private queue(beforeCooldown?: boolean): void {
    const { ride, tickData } = this;
    const { guid, workout } = ride.initResult;
    const { initialFtpForCalculations: ftp, memberSnapshot } = ride;
    this.wasRequested = true;
    this.service.queueRideForClassification(guid, ftp, workout.workoutId, memberSnapshot.id, tickData, beforeCooldown);
  }
}
