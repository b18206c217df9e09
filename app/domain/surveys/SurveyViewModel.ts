/*
 * Runs the survey for one ride: `init` loads the saved answer and the fitting options, the base
 * class follows the rider's presses, and `saveSurveySelection` stores the result. `init` must
 * finish before a save, because it sets the ride's id and the options among which the answer is
 * looked up. Picks live in temporary fields until they are saved, and cancelling restores them
 * from the last saved response. The synchronisation and the plan check after a save run in the
 * background.
 */
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { SurveyOptionKind, type SurveyWorkoutType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { toNewerSurvey, toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { MemberService } from '../member/MemberService';
import { Roles } from '../member/Roles';
import { PlanAdaptationViewModel } from '../plans/adaptation/PlanAdaptationViewModel';
import type { WorkoutRecord } from '../rides/WorkoutRecord';
import { ISyncServiceType } from '../sync/ISyncService';
import { IWorkoutServiceType } from '../workouts/WorkoutService';
import { IClassificationDomainServiceType, ISurveyResponseServiceType, type SurveyResponse } from './rideOutcomes';
import type { SurveyOptionStub } from './surveyEndpoints';
import { ISurveyOptionServiceType, type SurveyOption } from './SurveyOptionService';
import { SurveyQuestion } from './SurveyQuestion';

/** The survey in the details of one ride, where a rider gives a missed answer or changes an earlier one. Observable. */
export class SurveyViewModel extends SurveyQuestion {
  workoutRecordId: string | null = null;
  /**
   * The last saved answer, against which changes are measured and to which a cancel returns.
   */
  surveyResponse: SurveyResponse | null = null;
  isLoadingOptions = false;

  constructor(
    private readonly classifications = inject(IClassificationDomainServiceType),
    private readonly responses = inject(ISurveyResponseServiceType),
    private readonly optionService = inject(ISurveyOptionServiceType),
    private readonly workouts = inject(IWorkoutServiceType),
    private readonly members = inject(MemberService),
    private readonly online = inject(OnlineService),
    private readonly sync = inject(ISyncServiceType),
    private readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly logger = inject(ITaggedLoggerType),
  ) {
    super();
    // The base constructor can annotate only its own fields; those declared here exist once
    // `super` has returned.
    makeObservable(this, {
      workoutRecordId: observable,
      surveyResponse: observableRef,
      isLoadingOptions: observable,
      setSurveyResponse: action,
      cancelSurveySelection: action,
    });
  }

  /**
   * With this role, a saved reason does not open its list at once, stored options are looked up
   * under the newer survey type, and a picked reason follows the rider to another parent.
   */
  get useRidegradesV2(): boolean {
    return this.members.roles.has(Roles.RidegradesV2EarlyAccess);
  }

  /**
   * No pick and no saved answer are both undefined, so an untouched survey counts as unchanged. An
   * empty saved text equals none; clearing a saved "tired" under "Other" is a change.
   */
  get didSurveyOptionsChange(): boolean {
    const saved = this.surveyResponse;
    return this.tempSelectedSurveyOption?.id !== saved?.surveyOptionId || this.textToSave !== (saved?.text || null);
  }

  /** A missed survey names its set of options. Without stubs, the web service is asked for them. */
  async init(ride: WorkoutRecord, stubs?: readonly SurveyOptionStub[], type?: SurveyWorkoutType): Promise<void> {
    runInAction(() => (this.isLoadingOptions = true));
    try {
      const response = await this.responses.getSurveyResponse(ride.id);
      const surveyWorkoutType = type ?? (await this.surveyOf(ride));
      const served = await (stubs?.length ? this.optionService.getFromStubs(stubs) : this.fetchOptions(ride.id));
      // Without the web service, the stored options of the ride's survey are used.
      const storedType = response?.type ?? this.toOfferedType(surveyWorkoutType);
      // An empty result leads to the stored options only if a survey type is known. With no type
      // there is nothing to filter by, and the list stays empty.
      const isServed = served.length > 0 || storedType === null;
      const options = isServed ? served : await this.optionService.getSurveyOptionsByWorkoutType(storedType);
      // One action, so that observers do not see the new ride with the old options. `options` must
      // be set before `setSurveyResponse`, which searches them.
      runInAction(() => {
        this.workoutRecordId = ride.id;
        this.surveyWorkoutType = surveyWorkoutType;
        this.options = options;
        this.setSurveyResponse(response);
      });
    } finally {
      // Runs on failure too, which still reaches the caller.
      runInAction(() => (this.isLoadingOptions = false));
    }
  }

  /** Shows the survey with this answer selected. */
  setSurveyResponse(response: SurveyResponse | null): void {
    // An answer whose option is not on offer leaves nothing selected.
    const option = this.options.find(({ id }) => id === response?.surveyOptionId) ?? null;
    this.surveyResponse = response;
    this.tempSelectedSurveyOption = option;
    this.tempOtherText = response?.text ?? null;
    this.parentSurveyId = option?.parentId ?? null;
    // A saved reason reopens its list: option 3 with parent 2 shows the children of 2.
    this.showChildSurvey = !this.useRidegradesV2 && this.parentSurveyId !== null;
    this.otherSelected = !this.useRidegradesV2 && option?.kind === SurveyOptionKind.Other;
  }

  /**
   * Rejects when `init` has not set a ride, or when `answer` is null, as it is while reasons are
   * listed and none of them is picked.
   */
  async saveSurveySelection(): Promise<true> {
    const { workoutRecordId, answer: option } = this;
    if (!workoutRecordId) throw new Error('Ride guid cannot be null when saving survey response');
    if (!option) throw new Error('SurveyOption cannot be null when saving survey response');
    this.setSurveyResponse(await this.responses.saveSurveyResponse(workoutRecordId, option, this.textToSave));
    // Not awaited: the answer is already stored, and a failure here is only logged.
    this.followUp().catch((failure: unknown) => this.logger.log('The plan was not checked after a survey:', failure));
    return true;
  }

  cancelSurveySelection(): void {
    this.setSurveyResponse(this.surveyResponse);
  }

  /** The reason that was picked under one parent carries over to the next. */
  protected override openChildrenOf(parent: SurveyOption): void {
    // Must come first, since `listedOptions` depends on the parent and the flag that it sets.
    super.openChildrenOf(parent);
    if (!this.useRidegradesV2) return;
    const picked = this.tempSelectedSurveyOption;
    // Reasons are matched by kind. With a sleep reason picked under one parent, opening another
    // selects that parent's own sleep reason. Without a match the old pick stays, but `answer` is
    // null because its parent differs.
    this.tempSelectedSurveyOption = this.listedOptions.find(({ kind }) => kind === picked?.kind) ?? picked;
  }

  private async surveyOf({ id, workoutId }: WorkoutRecord): Promise<SurveyWorkoutType | null> {
    const workout = workoutId ? await this.workouts.get(workoutId) : null;
    const level = await workout?.loadLevel();
    const classification = await this.classifications.getClassification(id);
    return toSurveyWorkoutType(level?.progressionId, classification?.type, classification?.isCutShort);
  }

  private toOfferedType(type: SurveyWorkoutType | null): SurveyWorkoutType | null {
    return type !== null && this.useRidegradesV2 ? toNewerSurvey(type) : type;
  }

  /**
   * Offline this is an empty list, which makes `init` turn to the stored options.
   */
  private async fetchOptions(rideId: string): Promise<SurveyOption[]> {
    return this.online.isOnline ? this.optionService.fetchSurveyOptions(rideId) : [];
  }

  /** An answer can move the levels, and with them the plan. */
  private async followUp(): Promise<void> {
    // Both have settled before the plan is checked, and the failure of one stops neither the other
    // nor the check.
    await Promise.allSettled([this.sync.syncSurveyResponses(), this.sync.syncRungmarks()]);
    await this.adaptation.checkForAdaptations(true);
  }
}
