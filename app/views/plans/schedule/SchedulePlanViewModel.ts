/*
 * Proposes dates for the selected plan, decides whether the rider has to be asked about time off,
 * and sends the plan to the calendar. The view goes through these in that order and passes the
 * rider's answer on as `adaptForHiatus`. No copy of the plan is held here: it is read from the
 * catalogue when it is needed, so a selection has to exist by then. Adding ends in a banner,
 * followed by an overlap check that is not awaited.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { inject } from '@app/core/container/inject';
import { type StoredDay, getStartOfWeek, todayOf } from '@app/core/dates/StoredDay';
import { FtpEvaluationMode } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { MemberService } from '@app/domain/member/MemberService';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import type { TrainingDays } from '@app/domain/plans/custom/BlueprintInput';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { OverlapCheck } from '@app/widgets/plans/OverlapCheck';
import { type PlanDates, startingOn } from './planDates';

/** Puts the plan that is selected in the catalogue on the calendar. */
export class SchedulePlanViewModel {
  constructor(
    private readonly catalogue = inject(TrainingPlansService),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly annotations = inject(IAnnotationServiceType),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly overlaps = inject(OverlapCheck),
    private readonly navigation = inject(NavigationService),
    private readonly banners = inject(BannerService),
    private readonly members = inject(MemberService),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'SchedulePlanViewModel'),
  ) {}

  /**
   * In `getInitialDates` the error reaches the caller, whereas in `onAddToCalendar` it is thrown
   * inside the try and ends as the failure banner.
   */
  get selectedPlan(): Plan {
    const plan = this.catalogue.selectedPlan;
    if (!plan) throw new Error('There is no set selected plan in TrainingPlansService');
    return plan;
  }

  get ftpEvaluationMode(): FtpEvaluationMode {
    const isDetected = this.settings.value(MemberSettingKey.AutoKestrelDetection);
    return isDetected ? FtpEvaluationMode.Automatic : FtpEvaluationMode.Testing;
  }

  /**
   * Today is the member's day, not the device's. On Sunday, 9 June 2024 a plan of four weeks gets
   * Monday, 3 June and Monday, 24 June.
   */
  getInitialDates(): PlanDates {
    return startingOn(getStartOfWeek(todayOf(this.members)), this.selectedPlan.weeks.length);
  }

  /** Whether time off falls between the start and the last training day, for a rider who lets plans adapt. */
  async planOverlapsWithHiatus({ date, endDate }: PlanDates, dayData: TrainingDays): Promise<boolean> {
    // With a ride on Thursday only, this is 3, and an end in the week of 24 June gives 27 June as
    // the last day. It is -1 when no weekday has an activity.
    const lastWeekday = dayData.findLastIndex((activities) => activities.length > 0);
    const { memberId } = this.annotations;
    if (lastWeekday < 0 || memberId === null || !this.settings.value(MemberSettingKey.ShowAdaptPlan)) return false;
    // A picked end may lie in mid-week, so it goes back to Monday before the weekday is added.
    const lastDay = getStartOfWeek(endDate).add(lastWeekday, 'days');
    // The cache holds only the weeks that the calendar has shown.
    const annotations = await this.annotations.fetchDomain({ filter: { memberId } });
    // Both limits count: time off that begins on the last training day or ends on the start day
    // overlaps.
    return annotations.some((each) => each.isHiatus && !each.date.isAfter(lastDay) && !each.endDate.isBefore(date));
  }

  /** Tells the outcome in a banner, and never rejects. The caller then closes the panels. */
  async onAddToCalendar(dayData: TrainingDays, start: StoredDay, adaptForHiatus: boolean): Promise<void> {
    // Read before the request, because the rider may have moved to another screen by the time it
    // ends.
    const route = this.navigation.currentTopLevelRouteName;
    const banner = this.banners.calendar;
    try {
      await this.scheduling.addPlanToCalendar({
        planId: this.selectedPlan.id,
        startingWeek: start,
        trainingDays: dayData,
        adaptForHiatus,
        ftpEvaluationMode: this.ftpEvaluationMode,
      });
      if (route === ROUTES.CALENDAR) banner.show(tStr('Training Plan Successfully Created'));
      else banner.showAddedToCalendarBanner(tStr('Training Plan Added to Calendar'), start);
    } catch (failure) {
      this.logger.log('A plan could not be added:', String(failure));
      banner.show(tStr('Failed to Add Training Plan to Calendar'), true);
    }
    // The check refreshes the member's plans. It follows a failure too, because only the answer may have been lost.
    void this.overlaps.run(tStr('We noticed some overlapping Custom Plans'), route);
  }
}
