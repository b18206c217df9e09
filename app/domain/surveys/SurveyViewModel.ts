import { inject } from '@app/core/container/inject';
import { type ProgressionId, SurveyOptionKind } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { IPlanAdaptationType } from '../plans/planAdaptation';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { ISyncServiceType } from '../sync/ISyncService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import {
  type Classification,
  IClassificationDomainServiceType,
  ISurveyResponseServiceType,
  type SurveyResponse,
} from './rideOutcomes';
import type { MissedSurvey } from './surveyEndpoints';
import { ISurveyOptionServiceType, type SurveyOption } from './SurveyOptionService';
import { SurveyQuestion } from './SurveyQuestion';

/** The survey in the details of one ride, where a rider gives a missed answer or changes an earlier one. Observable. */
export class SurveyViewModel extends SurveyQuestion {
  workoutRecordId: string | null = null;
  progressionId: ProgressionId | null = null;
  classification: Classification | null = null;
  surveyResponse: SurveyResponse | null = null;
  isLoadingOptions = false;

  constructor(
    private readonly classifications = inject(IClassificationDomainServiceType),
    private readonly responses = inject(ISurveyResponseServiceType),
    private readonly optionService = inject(ISurveyOptionServiceType),
    private readonly workouts = inject(IWorkoutServiceType),
    private readonly members = inject(MemberService),
    private readonly sync = inject(ISyncServiceType),
    private readonly adaptation = inject.optional(IPlanAdaptationType),
    private readonly logger = inject(ITaggedLoggerType),
  ) {
    super();
    makeObservable(this, {
      workoutRecordId: observable,
      progressionId: observable,
      classification: observableRef,
      surveyResponse: observableRef,
      isLoadingOptions: observable,
      setClassification: action,
      setSurveyResponse: action,
      cancelSurveySelection: action,
    });
  }

  get useRidegradesV2(): boolean {
    return this.members.roles.has(Roles.RidegradesV2EarlyAccess);
  }

  /** The option of the saved answer. */
  get selectedSurveyOption(): SurveyOption | null {
    return this.surveyResponse?.lazySurveyOption ?? null;
  }

  get didSurveyOptionsChange(): boolean {
    const saved = this.surveyResponse;
    return this.tempSelectedSurveyOption?.id !== saved?.surveyOptionId || this.textToSave !== (saved?.text || null);
  }

  /** Resolves with what the device knows. The options follow from the web service, and the details do not wait. */
  async init(ride: WorkoutRecord, missedSurvey?: MissedSurvey | null): Promise<void> {
    const rideId = missedSurvey?.id ?? ride.id;
    const [workout, classification, response] = await Promise.all([
      ride.workoutId ? this.workouts.get(ride.workoutId) : null,
      this.classifications.getClassification(rideId),
      this.responses.getSurveyResponse(rideId),
    ]);
    const options = await this.optionService.getFromStubs(missedSurvey?.surveyOptions ?? []);
    runInAction(() => {
      this.workoutRecordId = rideId;
      this.progressionId = workout?.progressionId ?? null;
      this.options = options;
      this.setClassification(classification);
      if (missedSurvey) this.surveyWorkoutType = missedSurvey.type;
      this.setSurveyResponse(response);
    });
    if (options.length === 0) void this.loadOptions();
  }

  /** Never rejects. Without the web service, the stored options of the ride's survey serve. */
  async loadOptions(): Promise<void> {
    const { workoutRecordId, surveyWorkoutType } = this;
    if (!workoutRecordId || surveyWorkoutType === null || this.isLoadingOptions) return;
    runInAction(() => (this.isLoadingOptions = true));
    try {
      const served = await this.optionService.fetchSurveyOptions(workoutRecordId);
      const type = this.surveyResponse?.type ?? surveyWorkoutType;
      const options = served.length > 0 ? served : await this.optionService.getSurveyOptionsByWorkoutType(type);
      runInAction(() => {
        this.options = options;
        this.setSurveyResponse(this.surveyResponse);
      });
    } catch (failure) {
      this.logger.log('The survey options were not loaded:', failure);
    } finally {
      runInAction(() => (this.isLoadingOptions = false));
    }
  }

  setClassification(classification: Classification | null): void {
    this.classification = classification;
    this.surveyWorkoutType = toSurveyWorkoutType(this.progressionId, classification?.type, classification?.isCutShort);
  }

  /** Opens the survey where this answer stands. */
  setSurveyResponse(response: SurveyResponse | null): void {
    const option = this.options.find(({ id }) => id === response?.surveyOptionId) ?? null;
    this.surveyResponse = response;
    this.tempSelectedSurveyOption = option;
    this.tempOtherText = response?.text ?? null;
    this.parentSurveyId = option?.parentId ?? null;
    this.showChildSurvey = !this.useRidegradesV2 && this.parentSurveyId !== null;
    this.otherSelected = !this.useRidegradesV2 && option?.kind === SurveyOptionKind.Other;
  }

  async refetchSurveyResponse(rideId: string): Promise<void> {
    this.setSurveyResponse(await this.responses.getSurveyResponse(rideId));
  }

  async saveSurveySelection(): Promise<true> {
    const { workoutRecordId, tempSelectedSurveyOption: option } = this;
    if (!workoutRecordId) throw new Error('Ride guid cannot be null when saving survey response');
    if (!option) throw new Error('SurveyOption cannot be null when saving survey response');
    this.setSurveyResponse(await this.responses.saveSurveyResponse(workoutRecordId, option, this.textToSave));
    this.followUp().catch((failure: unknown) => this.logger.log('The plan was not checked after a survey:', failure));
    return true;
  }

  cancelSurveySelection(): void {
    this.setSurveyResponse(this.surveyResponse);
  }

  /** The reason that was picked under one parent carries over to the next. */
  protected override openChildrenOf(parent: SurveyOption): void {
    super.openChildrenOf(parent);
    if (!this.useRidegradesV2) return;
    const picked = this.tempSelectedSurveyOption;
    this.tempSelectedSurveyOption = this.listedOptions.find(({ kind }) => kind === picked?.kind) ?? picked;
  }

  /** An answer can move the levels, and with them the plan. */
  private async followUp(): Promise<void> {
    await Promise.allSettled([this.sync.syncSurveyResponses(), this.sync.syncRungmarks()]);
    await this.adaptation?.checkForAdaptations(true);
  }
}
