/*
 * Finds out whether a ride still lacks its survey and, if so, opens a modal that asks for it. The
 * check starts at the endpoint, passes through the rider's role, settings, dismissals and stored
 * answers, and ends with loading the ride record; when no prompt is to be shown, it goes straight
 * to the plan check. From the modal the rider can open the survey panel, skip, or deny the matched
 * workout. After the panel or a skip, the plan check runs once the panel has closed or the
 * dismissal is stored.
 */
import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import { BasicModal, type BasicModalProps } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { RideMatchingService } from '@app/domain/scheduling/RideMatchingService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ISurveyResponseServiceType } from '@app/domain/surveys/rideOutcomes';
import { SurveyDismissal } from '@app/domain/surveys/SurveyDismissal';
import { type MissedSurvey, SurveyResponseEndpoint } from '@app/domain/surveys/surveyEndpoints';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import type { PendingSurveys } from '@app/slots/afterRide';
import { CalendarCompletedWorkoutDetails } from '@app/slots/rides';
import { kindOfRide } from '../question/surveyHeadlines';
import { MissedSurveyMessage } from './MissedSurveyMessage';

const TITLES = {
  indoor: () => tStr('Missed Survey'),
  workout: () => tStr('How Tough Was Your Workout?'),
  race: () => tStr('How Tough Was Your Race?'),
  ride: () => tStr('How Tough Was Your Ride?'),
};

/** Asks about a ride whose survey was never answered. The plan is checked afterwards, so that the answer counts. */
export class MissedSurveyPrompt implements PendingSurveys {
  static readonly singleton = true;

  /**
   * The dependencies are default arguments, resolved when the object is built, so a caller can
   * pass its own instead.
   */
  constructor(
    private readonly endpoint = inject(SurveyResponseEndpoint),
    private readonly responses = inject(ISurveyResponseServiceType),
    private readonly dismissal = inject(SurveyDismissal),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly matching = inject(RideMatchingService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly members = inject(MemberService),
    private readonly online = inject(OnlineService),
    private readonly modals = inject(ModalService),
    private readonly panels = inject(SidePanelService),
    private readonly banners = inject(BannerService),
    private readonly navigation = inject(NavigationService),
    private readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly logger = inject(ITaggedLoggerType),
  ) {}

  async pendingSurveyCheck(): Promise<void> {
    // Offline, neither the survey nor the plan is checked.
    if (!this.online.isOnline) return;
    // A failed check is logged and becomes null, so the plan check below still runs.
    const missed = await this.endpoint.check().catch((failure: unknown) => {
      const reason = failure instanceof Error ? failure.message : String(failure);
      this.logger.log(`Pending Survey check errored out while initializing the Career Page. Error: ${reason}`);
      return null;
    });
    // The ride is fetched last, for a survey that has a type and is owed. The side panel needs the
    // whole record, not just the id.
    const ride = missed?.type && (await this.isOwed(missed)) ? await this.rides.get(missed.id) : null;
    // mayInterrupt has to be read after the awaits, since an earlier reading could be out of date
    // by the time the modal opens.
    if (!missed || !ride || !this.mayInterrupt) return this.adaptation.checkForAdaptations();
    this.modals.open({ component: BasicModal, props: this.promptFor(ride, missed, false) });
  }

  private get useRidegradesV2(): boolean {
    return this.members.roles.has(Roles.RidegradesV2EarlyAccess);
  }

  /**
   * A slow answer may arrive when the rider has gone on to a workout, to another question, or to a panel: perhaps that
   * of this very ride, because two screens have asked.
   */
  private get mayInterrupt(): boolean {
    const { isTabletPrimaryOpen, mobileSidePanelIsOpen } = this.panels;
    const isBusy = this.modals.isOpen || isTabletPrimaryOpen || mobileSidePanelIsOpen;
    return !isBusy && this.navigation.currentRoute !== ROUTES.WORKOUT_PLAYER;
  }

  private async isOwed(missed: MissedSurvey): Promise<boolean> {
    // The awaited lookup stands last, so it is skipped as soon as a cheaper condition fails.
    // Without the role, a 'race' or 'ride' stops at the first condition, while 'indoor' and
    // 'workout' go on to the others.
    return (
      (this.useRidegradesV2 || ['indoor', 'workout'].includes(kindOfRide(missed))) &&
      this.settings.value(MemberSettingKey.ShowAdaptPlan) &&
      !this.dismissal.isDismissed(missed.id) &&
      !(await this.responses.getSurveyResponse(missed.id))
    );
  }

  private promptFor(ride: WorkoutRecord, missedSurvey: MissedSurvey, isUnassociatedWorkout: boolean): BasicModalProps {
    // With isUnassociatedWorkout true, a 'workout' or 'race' turns into 'ride', which changes the
    // title and the message and leaves out the button for denying the workout.
    const kind = kindOfRide(missedSurvey, isUnassociatedWorkout);
    const checkPlan = () => void this.adaptation.checkForAdaptations(true);
    return {
      title: TITLES[kind](),
      children: <MissedSurveyMessage pendingSurvey={missedSurvey} isUnassociatedWorkout={isUnassociatedWorkout} />,
      stackVertically: true,
      primaryLabel: tStr('Complete Survey'),
      // The modal makes way before the panel opens. The plan check hangs on the closing of the
      // panel, not on an answer.
      onPrimary: () => {
        this.modals.close();
        this.panels.openPrimary(
          CalendarCompletedWorkoutDetails,
          { workoutRecord: ride, missedSurvey, isUnassociatedWorkout },
          { onClose: checkPlan },
        );
      },
      cancelButtonText: tStr('Skip'),
      // The dismissal is stored before the plan is checked. If storing fails, the failure is
      // logged and no plan check follows.
      onClose: () => {
        this.modals.close();
        this.dismissal.dismiss(ride.id).then(checkPlan, this.logFailure);
      },
      ...((kind === 'workout' || kind === 'race') && {
        isSecondaryAfterPrimary: true,
        secondaryLabel: tStr({ id: "I didn't attempt {0}", values: { 0: missedSurvey.associatedWorkoutName ?? '' } }),
        // Present for 'workout' and 'race' alone: for the other kinds the spread value is false,
        // which adds no properties.
        onSecondary: () => this.denyWorkout(ride, missedSurvey),
      }),
    };
  }

  /** Only the newer surveys ask about an outdoor ride that was no workout. */
  private denyWorkout(ride: WorkoutRecord, missed: MissedSurvey): void {
    // The modal changes at once and does not wait for the pairing to be removed. With the role,
    // promptFor fills it again, this time for a plain 'ride'.
    if (!this.useRidegradesV2) this.modals.close();
    else this.modals.updateModalProps({ component: BasicModal, props: this.promptFor(ride, missed, true) });
    // A failed removal does not bring the earlier prompt back; the banner tells the rider that the
    // pairing still stands.
    this.matching.removeRideAssociationByRideId(ride.id).catch((failure: unknown) => {
      this.logFailure(failure);
      this.banners.error.show(tStr('The ride is still paired with its workout'));
    });
  }

  /**
   * An arrow function keeps `this`, so the method can be handed to then() as it is.
   */
  private readonly logFailure = (failure: unknown) => this.logger.log('A step of the missed survey failed:', failure);
}
