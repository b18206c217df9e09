/*
 * Takes the rider from an answer, or from skipping, to the point where the player navigates away.
 * Submitting saves the answer, starts a timer and then works out the result from levels,
 * projections and a detection check; publishing info stops the timer. The result and the timer
 * race, and isOver settles it: once the flow has closed or been disposed of, no result is
 * published and no second navigation happens. The survey view model holds the section on screen,
 * while this class decides when it changes.
 */
import { inject } from '@app/core/container/inject';
import type { ProgressionId } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import {
  hasInvalidBiometrics,
  type PostWorkoutDetectionCheck,
  type ProjectedLevel,
} from '@app/core/training/ftpDetection';
import { surveyWorkoutTypeToSurveyType } from '@app/core/training/surveyTypes';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { PostWorkoutRungmarkChangeService } from '@app/domain/levels/PostWorkoutRungmarkChangeService';
import { fitnessMetricsOf } from '@app/domain/member/fitnessMetrics';
import { MemberService } from '@app/domain/member/MemberService';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import type { MobileSurveyViewModel } from '@app/domain/surveys/MobileSurveyViewModel';
import { IClassificationDomainServiceType } from '@app/domain/surveys/rideOutcomes';
import { SurveyDismissal } from '@app/domain/surveys/SurveyDismissal';
import type { SurveyOption } from '@app/domain/surveys/SurveyOptionService';
import type { SurveyedRide } from '@app/slots/afterRide';
import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import {
  type CelebrationData,
  getCelebrationData,
  getProgressionChangesFromSurveyStubs,
  getSurveyConfirmationType,
  type InitialLevel,
  levelsBefore,
} from './completion/surveyResults';

/** What an answer does to the rider's levels. */
export interface SurveyInfo {
  readonly ftp: number | null;
  readonly workoutName: string | null;
  readonly wattsPerKg: number;
  readonly progressionId: ProgressionId;
  readonly celebrationData: CelebrationData;
  readonly initialRungmarks: readonly InitialLevel[];
  readonly postWorkoutProjectedLevels: readonly ProjectedLevel[];
  readonly postWorkoutProjectedKeyLevels: readonly ProjectedLevel[];
  /**
   * Null when the ride has no workout id or the check failed. The rest of the result is shown all
   * the same.
   */
  readonly postWorkoutDetectionCheck: PostWorkoutDetectionCheck | null;
  readonly workoutRecord: WorkoutRecord | null;
  /**
   * Closes the flow when there is a detection check; otherwise it opens the section
   * 'workout-complete', from which the rider closes.
   */
  readonly onNext: () => void;
}

/** Without a result by then, the rider is led on to the calendar. */
const RESULT_PATIENCE_MS = 8000;

/** The steps from the rider's answer until the player closes. Observable. */
export class SurveyFlow {
  hasSaveFailed = false;
  /** Null until the result of the answer is known. */
  info: SurveyInfo | null = null;

  /**
   * Handed to navigateAway on closing. It stays false if the flow closes before the detection
   * check has ended.
   */
  private hasInvalidBiometrics = false;
  private closeTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Set on closing and on disposal, and never reset. Work still awaited at that time checks it
   * before it touches the timer or publishes a result.
   */
  private isOver = false;

  constructor(
    readonly ride: SurveyedRide,
    readonly survey: MobileSurveyViewModel,
    private readonly services: SurveyFlowServices,
  ) {
    makeObservable(this, { hasSaveFailed: observable, info: observableRef });
  }

  /** Never rejects. */
  async submit(): Promise<void> {
    const { survey, services } = this;
    const { rideGuid } = this.ride.controller;
    const option = survey.answer;
    // Also keeps a double press from saving twice: the section changes to 'loading' before the
    // first await, so a second call returns here.
    if (survey.surveySection !== 'survey' || !option || !rideGuid) return;
    survey.setSurveySection('loading');
    try {
      await survey.saveSurveySelection(rideGuid);
    } catch (failure) {
      services.logger.logWithIndexing('The answer to the survey was not saved:', failure);
      runInAction(() => (this.hasSaveFailed = true));
      // The questions come back so that the rider can answer again, unless the flow has ended
      // during the save.
      if (!this.isOver) survey.setSurveySection('survey');
      return;
    }
    survey.setSurveySection('confirmation');
    // Started only after the save, so a slow disk does not use up the time for the result. In
    // debug mode there is no timer and the survey stays open.
    if (!this.isOver && !this.ride.enableSurveyDebug) {
      this.closeTimer = setTimeout(() => {
        services.logger.logWithIndexing(`The survey closes without a result for ride ${rideGuid}`);
        this.close();
      }, RESULT_PATIENCE_MS);
    }
    // If this fails or ends early without a result, info stays null and the timer closes the
    // survey.
    await this.processAnswer(rideGuid, option).catch(this.logFailure);
  }

  async skip(): Promise<void> {
    const { rideGuid } = this.ride.controller;
    // A dismissal that fails is logged and does not hold the rider back.
    if (rideGuid) await this.services.dismissal.dismiss(rideGuid).catch(this.logFailure);
    // Without a selected answer the confirmation has no result to wait for, which is why no timer
    // is started here.
    this.survey.clearSelection();
    this.survey.setSurveySection('confirmation');
  }

  readonly close = (): void => {
    clearTimeout(this.closeTimer);
    // Debug mode leaves the player open: it toggles the debug survey and hides the section instead
    // of navigating.
    if (this.ride.enableSurveyDebug) {
      this.ride.toggleDebugSurvey();
      this.survey.setSurveySection(null);
    } else if (!this.isOver) {
      // Set before navigating, so that a second call, by the timer or a button, does nothing.
      this.isOver = true;
      this.ride.navigateAway(this.hasInvalidBiometrics);
    }
  };

  dispose(): void {
    // Marks the flow as over without navigating, since the screen is already going away.
    this.isOver = true;
    clearTimeout(this.closeTimer);
    this.survey.setSurveySection(null);
  }

  private async processAnswer(rideId: string, option: SurveyOption): Promise<void> {
    const { levels, levelChanges, members } = this.services;
    const { progressionId, ftp, workoutName } = this.ride.controller;
    const stub = this.survey.selectedSurveyOptionStub;
    // A ride without a progression or an answer without a stub yields no result.
    if (!progressionId || !stub) return;
    const projections = stub.projections ?? [];
    await levels.load();
    // A synchronisation may already have brought the gain of this ride. The ride id lets
    // levelsBefore go back to the levels that preceded it: a rider raised from 1 to 3 still sees a
    // gain of 2.
    const initialRungmarks = levelsBefore(
      rideId,
      levels.entityList.map((level) => level.getSnapshot()),
    );
    // The ride's details read the projection, and they may open before the detection check has ended.
    const survey = surveyWorkoutTypeToSurveyType(this.survey.surveyWorkoutType);
    const isEducation = getSurveyConfirmationType(survey, option.kind) === 'education';
    const changes = getProgressionChangesFromSurveyStubs(progressionId, projections, initialRungmarks, isEducation);
    // Stored before the check for isOver, so the projection is kept even when the survey has
    // closed meanwhile. A failure here costs only the stored projection, not the result on screen.
    await levelChanges.setProjectedProgressionChanges(rideId, changes, initialRungmarks).catch(this.logFailure);

    const celebrationData = getCelebrationData(progressionId, projections, initialRungmarks);
    if (!celebrationData) return;
    const workoutRecord = await this.ride.getActiveWorkoutRecord();
    // Caught on its own, so that a failing or timed out detection gives null and the levels are
    // still shown.
    const check = await this.checkForDetection(rideId, option, projections).catch(this.logFailure);
    // The awaits above may have outlasted the timer or the screen.
    if (this.isOver) return;
    // From here on the rider sets the pace, and nothing closes by itself.
    clearTimeout(this.closeTimer);
    this.hasInvalidBiometrics = hasInvalidBiometrics(check);
    const info: SurveyInfo = {
      ftp,
      workoutName,
      wattsPerKg: fitnessMetricsOf(members.loggedInMember).wattsPerKg,
      progressionId,
      celebrationData,
      initialRungmarks,
      workoutRecord,
      postWorkoutProjectedLevels: projections,
      postWorkoutProjectedKeyLevels: stub.keyLevelProjections ?? [],
      postWorkoutDetectionCheck: check,
      onNext: check ? this.close : () => this.survey.setSurveySection('workout-complete'),
    };
    runInAction(() => (this.info = info));
  }

  private async checkForDetection(rideId: string, option: SurveyOption, projectedRungmarks: readonly ProjectedLevel[]) {
    const { detection, classifications } = this.services;
    const { workoutId } = this.ride.controller;
    if (workoutId === null) return null;
    const classification = await classifications.getClassification(rideId);
    // Caught in processAnswer, which logs it and goes on without a check. The missing workout id
    // above is an expected case and passes silently.
    if (!classification) throw new Error('Classification is null');
    return detection.postWorkoutDetectionCheck({
      workoutId,
      projectedRungmarks,
      classificationType: classification.type,
      isCutShort: classification.isCutShort,
      surveyResponse: option.kind,
    });
  }

  /**
   * An arrow function in a field, so it can be handed to catch without losing this. The null it
   * returns becomes the value of the failed step.
   */
  private readonly logFailure = (failure: unknown): null => {
    this.services.logger.logWithIndexing('A step after the survey failed:', failure);
    return null;
  };
}

/**
 * Gathers what the flow needs, so that a container can build it in one go. The defaults call
 * inject, which is why it is made with container.build.
 */
export class SurveyFlowServices {
  constructor(
    readonly levels = inject(CyclingRungmarkService),
    readonly levelChanges = inject(PostWorkoutRungmarkChangeService),
    readonly classifications = inject(IClassificationDomainServiceType),
    readonly dismissal = inject(SurveyDismissal),
    readonly members = inject(MemberService),
    readonly detection = inject(KestrelWorkflowOrchestrator),
    readonly logger = inject(ITaggedLoggerType, 'WorkoutSurveyOverlay'),
  ) {}
}
