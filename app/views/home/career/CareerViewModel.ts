import { Container } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { getLocalNow } from '@app/core/dates/DateTime';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { CalendarDomainService } from '@app/domain/calendar/CalendarDomainService';
import { NextWorkoutService } from '@app/domain/calendar/NextWorkoutService';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { MemberService } from '@app/domain/member/MemberService';
import { PendingSurveysType } from '@app/slots/afterRide';

export function registerCareerServices(scope: Container): void {
  scope.bind(CalendarDomainService).toSelf().asScoped();
}

/** Loads what the career screen shows, and again after a plan was deleted. */
export class CareerViewModel {
  private readonly unsubscribe: () => void;

  constructor(
    readonly nextWorkouts = inject(NextWorkoutService),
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
    await Promise.all([this.store.init(), this.nextWorkouts.init()]);
    this.surveys.pendingSurveyCheck().catch(this.logFailure);
  }

  dispose(): void {
    this.unsubscribe();
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('failed:', failure);
}
