import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { type DateTime, getLocalNow } from '@app/core/dates/DateTime';
import { FitnessThresholdSource as Source } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { MemberService } from '@app/domain/member/MemberService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { PendingSurveysType } from '@app/slots/afterRide';
import { whenIdle } from '@platform/scheduling/whenIdle';

/** The sources of the FTP that an account is made with. Older accounts tell none. */
const MADE_WITH = [Source.NotTracked, Source.SystemOnboarding];

export function registerCareerServices(scope: Container): void {
  scope.bind(CalendarDomainService).toSelf().asScoped();
}

/** Loads what the career screen shows, and again after a plan was deleted. */
export class CareerViewModel {
  private readonly unsubscribe: () => void;
  private withdrawStore = () => {};

  constructor(
    readonly nextWorkouts = inject(NextWorkoutService),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly summaries = inject(IPartialWorkoutServiceType),
    private readonly store = inject(CalendarDomainService),
    private readonly daylamp = inject(DaylampService),
    private readonly members = inject(MemberService),
    private readonly surveys = inject(PendingSurveysType),
    private readonly logger = inject(TaggedLogger, 'CareerViewModel'),
    bus = inject(MessageBus),
  ) {
    this.unsubscribe = bus.subscribe(MessageTypes.PlanWasDeleted, () => void this.init().catch(this.logFailure));
  }

  async init(): Promise<void> {
    this.daylamp.fetchInBackground(getLocalNow(this.members.timezoneId));
    await Promise.all([this.nextWorkouts.init(), this.annotations.load()]);
    const { nextWorkout } = this.nextWorkouts;
    if (nextWorkout?.workoutId) await this.summaries.get(nextWorkout.workoutId);
    // Of the weeks around today, the screen shows no more than how hard a plan means an open ride to be.
    this.withdrawStore = whenIdle(() => this.store.init().catch(this.logFailure));
    this.surveys.pendingSurveyCheck().catch(this.logFailure);
  }

  /** Since when the rider has the present FTP. The calendar's entries leave typing mistakes out. */
  get ftpSince(): DateTime | null {
    const member = this.members.current;
    const entries = [...this.store.fitnessThresholds.values()].flat();
    entries.sort((one, other) => one.updated.diff(other.updated));
    // A test that only confirms the FTP has an entry too. It counts only after the one that the account was made with.
    const latest = entries.findLast(({ value }, position) => {
      const before = entries[position - 1];
      return value !== before?.value || MADE_WITH.includes(before.source);
    });
    // The first form may only confirm the FTP that the account was made with, whose entry is older.
    const isOlder = member?.ftpSource === Source.ManualOnboarding || latest?.source === Source.SystemOnboarding;
    // A new FTP has no entry before the next synchronisation.
    return latest && latest.value === member?.ftp && !isOlder ? latest.updated : (member?.ftpUpdated ?? null);
  }

  dispose(): void {
    this.withdrawStore();
    this.unsubscribe();
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('failed:', failure);
}
