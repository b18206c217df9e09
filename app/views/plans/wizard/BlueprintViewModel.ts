import { BannerService } from '@app/components/banners/BannerService';
import { ModalService } from '@app/components/modal/ModalService';
import { inject } from '@app/core/container/inject';
import { type StoredDay, latestOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { FtpEvaluationMode } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { type BlueprintInput, isAnswerFor, type TrainingDays } from '@app/domain/plans/custom/BlueprintInput';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import type { CustomPlan } from '@app/domain/plans/custom/CustomPlan';
import { mondayOf } from '@app/domain/plans/custom/planBlocks';
import type { PreviewedPlan } from '@app/domain/plans/custom/PlanPreview';
import {
  createSchedulingBlock,
  type SchedulingBlockAction,
  schedulingBlockReducer,
  toTrainingDays,
} from '@app/domain/plans/custom/SchedulingBlock';
import { convertPlanPreviewToDefaultSchedulingBlock } from '@app/domain/plans/custom/weeklyTemplates';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import { type RouteParams, ROUTES } from '@app/navigation/routes';
import { action, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { BlueprintDraft } from './BlueprintDraft';
import {
  blockChangesOf,
  type BlueprintAnswers,
  BlueprintForm,
  type BlueprintValues,
  NO_BLOCK_CHANGES,
} from './BlueprintForm';
import { convertBlueprintFormContextToApiRequest } from './blueprintRequest';
import { BlueprintSaver } from './BlueprintSaver';
import { withTrainingDays } from './defaultWeek';
import { toPlanEvents } from './serverEvents';
import { DragAndDropModal } from './steps/DragAndDropModal';
import {
  EVENTS_STEP_INDEX,
  SCHEDULE_STEP_INDEX,
  OVERVIEW_STEP_INDEX,
  START_DATE_STEP_INDEX,
  WizardSteps,
} from './WizardSteps';

type BlueprintParams = RouteParams[typeof ROUTES.BLUEPRINT];

/** The wizard from its opening to its save: the answers, the steps, and the requests between them. Observable. */
export class BlueprintViewModel {
  readonly steps = new WizardSteps();
  readonly form: BlueprintForm;
  /** The latest preview. The overview shows it, and the save sends exactly its input. */
  plan: PreviewedPlan | null = null;
  /** The week that applies to every block without days of its own. */
  defaultSchedulingBlock = createSchedulingBlock();
  isSaving = false;

  private params: BlueprintParams = {};
  /** The stored plan that is being edited, as the rider found it, and as it was sent so far. */
  private inputsBefore: readonly BlueprintInput[] = [];
  /** The value of `steps.moves` when the request that is under way began. */
  private requestedAt: number | null = null;
  private hasSubmittedEvents = false;
  private hasShownDragHelp = false;
  /** The input as the editor of single blocks holds it, which closes with the schedule. */
  private edited: BlueprintInput | null = null;
  private isDisposed = false;
  private stopKeepingDraft: (() => void) | null = null;

  constructor(
    private readonly blueprint = inject(BlueprintService),
    private readonly saver = new BlueprintSaver(),
    private readonly draft = new BlueprintDraft(),
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly adaptation = inject(PlanAdaptationViewModel),
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly navigation = inject(NavigationService),
    private readonly modals = inject(ModalService),
    private readonly banners = inject(BannerService),
    private readonly logger = inject(ITaggedLoggerType, 'BlueprintViewModel'),
  ) {
    const detectsFtp = settings.value(MemberSettingKey.AutoKestrelDetection);
    this.form = new BlueprintForm(this.today, detectsFtp ? FtpEvaluationMode.Automatic : FtpEvaluationMode.Testing);
    makeObservable<this, 'requestedAt'>(this, {
      plan: observableRef,
      defaultSchedulingBlock: observableRef,
      isSaving: observable,
      requestedAt: observable,
      changeDefaultWeek: action,
    });
  }

  async init(params: BlueprintParams): Promise<void> {
    this.params = params;
    if (params.customPlanId) await this.loadPlan(params.customPlanId);
    else if (params.startDate) {
      const startDate = toStoredDay(params.startDate);
      const endDate = startDate.clone().add(1, 'year');
      this.form.updateValues({ startDate, endDate, existingPlans: this.blueprint.getExistingPlans() });
    }
    if (!this.isDisposed) this.keepDraft();
  }

  /** A rider who leaves the wizard gives it up. A page that goes away leaves the draft behind, and so does a log-out. */
  dispose(): void {
    this.isDisposed = true;
    if (this.members.member) this.forgetDraft();
    else this.stopKeepingDraft?.();
  }

  get today(): StoredDay {
    return todayOf(this.members);
  }

  get isEditing(): boolean {
    return !!this.params.customPlanId;
  }

  /** The id of the edited plan, or the one that a new plan will get. */
  get customPlanId(): string {
    return this.params.customPlanId ?? this.saver.newPlanId;
  }

  get isBusy(): boolean {
    return this.isSaving || this.requestedAt === this.steps.moves;
  }

  // Steps

  answer(stepIndex: number, values: Partial<BlueprintValues>): void {
    if (stepIndex !== this.steps.currentStepIndex) return;
    this.form.updateValues(values);
    this.steps.stepForwardFrom(stepIndex);
  }

  goBack(): void {
    const { currentStepIndex } = this.steps;
    if (currentStepIndex === 0) return this.leave();
    if (this.isSaving) return;
    if (currentStepIndex === SCHEDULE_STEP_INDEX && this.form.values.customizeBlocks && this.edited)
      this.form.updateValues({ blockChanges: blockChangesOf(this.edited) });
    this.steps.stepBack();
  }

  handleHardwareBack(): void {
    if (this.steps.currentStepIndex === 0) this.navigation.navigateToRootRoute(ROUTES.TRAINING_PLANS);
    else this.goBack();
  }

  leave(): void {
    const { handleNavigateBack } = this.params;
    if (handleNavigateBack) return handleNavigateBack();
    this.navigation.navigateToRootRoute(ROUTES.TRAINING_PLANS, { withoutFade: true, animationTypeForReplace: 'pop' });
  }

  // Dates and events

  /** The plan leaves the list at once, and returns if it cannot be deleted. */
  async deleteExistingPlan(plan: CustomPlan): Promise<void> {
    const { form } = this;
    form.updateValues({ existingPlans: form.values.existingPlans.filter(({ id }) => id !== plan.id) });
    try {
      await this.scheduling.deletePlannedGroupActivity(plan.plannedActivityGroupId);
    } catch (failure) {
      const existingPlans = [...form.values.existingPlans, plan].sort((one, other) => one.start.diff(other.start));
      form.updateValues({ existingPlans });
      return this.report(tStr('An error occurred deleting your plan'), failure);
    }
    this.blueprint.refresh().catch((failure: unknown) => this.logger.log('The plans were not reloaded:', failure));
  }

  submitStartDate(): Promise<void> {
    return this.request(
      () => this.fetchTimeOff(this.form.values.startDate),
      (existingTimeOff) => this.answer(START_DATE_STEP_INDEX, { existingTimeOff }),
    );
  }

  /** Asks whether a new plan is to take in the events that are on the calendar. */
  async offerCalendarEvents(): Promise<void> {
    if (this.isEditing || this.hasSubmittedEvents) return;
    const isStillShown = this.watchPage();
    const found = await this.fetchEvents(this.form.values.startDate).catch(() => []);
    if (!isStillShown() || found.every(({ id }) => this.form.holdsEvent(id))) return;
    this.ask(() => this.form.importEvents(found), {
      title: tStr('Existing Events'),
      message: tStr(
        'It looks like you already have events on your calendar. Would you like to include those events in this plan?',
      ),
      primaryLabel: tStr('Include'),
      secondaryLabel: tStr('Skip'),
    });
  }

  /** Requests a plan for the events, or for the goal of a plan without events, and goes on to its schedule. */
  submitGoal(): Promise<void> {
    const { values } = this.form;
    this.hasSubmittedEvents ||= values.events.length > 0;
    return this.request(
      () => this.layOut(convertBlueprintFormContextToApiRequest(values, this.trainingDays)),
      ({ plan, defaultSchedulingBlock }) => {
        const lastMonday = latestOf(...plan.Weeks.map(mondayOf));
        const lastDay = values.events.length > 0 ? lastMonday.add(6, 'days') : values.endDate;
        if (lastDay.isBefore(this.today)) return this.explainPastPlan();
        this.plan = plan;
        this.defaultSchedulingBlock = defaultSchedulingBlock;
        this.steps.stepForwardFrom(EVENTS_STEP_INDEX);
      },
    );
  }

  // The schedule

  /** Members who choose open rides set one week for the whole plan. */
  get canEditBlocks(): boolean {
    return !this.members.roles.has(Roles.BPOpenRide);
  }

  /** Runs each time that the step opens. */
  enterSchedule(): void {
    const { form, modals } = this;
    form.updateValues({ customizeBlocks: form.hasMixedEvents && this.canEditBlocks });
    if (this.hasShownDragHelp) return;
    this.hasShownDragHelp = true;
    modals.open({
      component: DragAndDropModal,
      props: { close: modals.close },
      config: { onPressOutside: modals.close },
    });
  }

  holdEdits(edited: BlueprintInput): void {
    this.edited = edited;
  }

  changeDefaultWeek(change: SchedulingBlockAction): void {
    this.defaultSchedulingBlock = schedulingBlockReducer(this.defaultSchedulingBlock, change);
  }

  /** `edited` is the input as the editor of single blocks holds it. The switch turns when the new plan has arrived. */
  setMasters(useMastersPlan: boolean, edited: BlueprintInput): Promise<void> {
    const { values } = this.form;
    const blockChanges = values.customizeBlocks ? blockChangesOf(edited) : values.blockChanges;
    return this.request(
      () =>
        this.layOut(
          convertBlueprintFormContextToApiRequest(
            { ...values, blockChanges, useMastersPlan },
            values.storedTrainingDays,
          ),
        ),
      ({ plan, defaultSchedulingBlock }) => {
        this.plan = plan;
        this.defaultSchedulingBlock = defaultSchedulingBlock;
        this.form.updateValues({ useMastersPlan });
      },
    );
  }

  /** The edits of single blocks count only while that kind of editing is switched on. */
  review(edited: BlueprintInput): Promise<void> {
    const { values } = this.form;
    const week = this.defaultSchedulingBlock;
    const input = values.customizeBlocks
      ? { ...edited, name: values.name }
      : convertBlueprintFormContextToApiRequest(values, week.hasChangedActivities ? toTrainingDays(week) : null);
    return this.request(
      () => this.preview(input),
      (plan) => {
        this.plan = plan;
        this.answer(SCHEDULE_STEP_INDEX, { blockChanges: blockChangesOf(plan.Input) });
      },
    );
  }

  // Saving

  async save(): Promise<void> {
    if (this.isSaving || !this.plan || !this.members.member) return;
    runInAction(() => (this.isSaving = true));
    this.steps.markCompleted(OVERVIEW_STEP_INDEX);
    const { customPlanId } = this.params;
    const input = { ...this.plan.Input, name: this.form.values.name };
    try {
      if (customPlanId) {
        const merged = await this.blueprint.withChangesOfOthers(customPlanId, input, this.inputsBefore);
        this.inputsBefore = [...this.inputsBefore, input];
        await this.saver.update(customPlanId, merged, this.form);
      } else await this.saver.add(input, this.form);
      await this.saver.deleteEvents(this.form.deletedEvents);
    } catch (failure) {
      runInAction(() => (this.isSaving = false));
      const message = customPlanId
        ? tStr('An error occurred while updating your plan.')
        : tStr('An error occurred while adding your plan.');
      return this.report(message, failure);
    }
    this.forgetDraft();
    this.banners.calendar.show(customPlanId ? tStr('Plan updated successfully.') : tStr('Plan added successfully.'));
    const initialFocusDate = customPlanId ? input.startDate : latestOf(input.startDate, this.today);
    if (!this.isDisposed) this.navigation.navigateToRootRoute(ROUTES.CALENDAR, { initialFocusDate });
    void this.adaptation.checkForAdaptations(true);
  }

  private keepDraft(): void {
    const { draft, form, steps } = this;
    const { customPlanId } = this.params;
    const found = draft.find(customPlanId);
    const openedOn = this.today;
    this.stopKeepingDraft = reaction(
      () => ({ openedOn, stepIndex: steps.currentStepIndex, answers: this.answers, versions: this.inputsBefore }),
      (current) => draft.keep(current, customPlanId),
    );
    if (!found) return;
    const restore = action(() => {
      form.restore(found.answers);
      this.inputsBefore = found.versions;
      const { startDate } = form.values;
      // A new plan begins in the past only if the rider has chosen a day that had passed by then.
      const wasToCome = !startDate.isBefore(found.openedOn ?? startDate);
      const isLate = !customPlanId && wasToCome && startDate.isBefore(openedOn);
      if (isLate) form.postponeStart(openedOn);
      // The later steps show a preview, which is requested from here. Another start calls for the time off from then on.
      steps.startAt(Math.min(found.stepIndex, isLate ? START_DATE_STEP_INDEX : EVENTS_STEP_INDEX));
    });
    this.ask(restore, {
      title: tStr('Continue Your Plan?'),
      message: tStr('The page was closed before this plan was saved. Your answers are still here.'),
      primaryLabel: tStr('Continue'),
      secondaryLabel: tStr('Start Over'),
    });
  }

  private forgetDraft(): void {
    if (!this.stopKeepingDraft) return;
    this.stopKeepingDraft();
    this.draft.forget(this.params.customPlanId);
  }

  private get answers(): BlueprintAnswers {
    const { values, ...rest } = this.form.answers;
    return { ...rest, values: { ...values, storedTrainingDays: this.trainingDays } };
  }

  /** The week as the rider has arranged it, here or in the stored plan. */
  private get trainingDays(): TrainingDays | null {
    const week = this.defaultSchedulingBlock;
    return week.hasChangedActivities ? toTrainingDays(week) : this.form.values.storedTrainingDays;
  }

  private async loadPlan(customPlanId: string): Promise<void> {
    const { addedEventId, addedStageEventId, deletedEventId, deletedStageEventId } = this.params;
    const addedIds = [addedEventId, addedStageEventId].filter(Boolean);
    const staleIds = [...addedIds, deletedEventId, deletedStageEventId];
    const { Input: input, Weeks, Events, StageEvents } = await this.blueprint.fetchLatestPlan(customPlanId);
    this.inputsBefore = [input];
    this.form.seed(input, latestOf(...Weeks.map(mondayOf)));
    const [existingTimeOff, onCalendar] = await Promise.all([
      this.fetchTimeOff(input.startDate),
      addedIds.length > 0 ? this.fetchEvents(input.startDate) : [],
    ]);

    const existingPlans = this.blueprint.getExistingPlans().filter(({ id }) => id !== customPlanId);
    this.form.updateValues({ existingPlans, existingTimeOff });
    this.form.importEvents(toPlanEvents(Events, StageEvents).filter(({ id }) => !staleIds.includes(id)));
    this.form.importEvents(onCalendar.filter(({ id }) => addedIds.includes(id)));
    this.steps.startAt(EVENTS_STEP_INDEX);
  }

  /** Where the rider was asked whether the stored plan is to follow the time off, that answer holds. */
  private async fetchTimeOff(from: StoredDay) {
    if (!this.settings.value(MemberSettingKey.ShowAdaptPlan)) return this.form.values.existingTimeOff;
    const timeOff = await this.blueprint.getExistingVacations(from);
    return timeOff.map((each) => this.inputsBefore[0]?.vacations.find((known) => isAnswerFor(known, each)) ?? each);
  }

  private async fetchEvents(from: StoredDay): Promise<PlanEvent[]> {
    const { Events, StageEventModels } = await this.blueprint.getExistingEvents(from);
    return toPlanEvents(Events, StageEventModels);
  }

  private async preview(input: BlueprintInput): Promise<PreviewedPlan> {
    const plan = await this.blueprint.previewPlan(this.customPlanId, input);
    if (plan.Weeks.length === 0) throw new Error('The preview has no weeks');
    return plan;
  }

  /** The default week is read from a plan in which no day was moved, because a preview does not tell what moved. */
  private async layOut(input: BlueprintInput) {
    const isPlain = !input.defaultTrainingDays && Object.values(blockChangesOf(input)).flat().length === 0;
    const [plan, plain] = await Promise.all([
      this.preview(input),
      isPlain ? null : this.preview({ ...input, ...NO_BLOCK_CHANGES, defaultTrainingDays: null }),
    ]);
    const kind = { isTriPlan: this.form.isTriPlan, isMasters: input.useMastersPlan };
    const proposed = convertPlanPreviewToDefaultSchedulingBlock(plain ?? plan, kind);
    return { plan, defaultSchedulingBlock: withTrainingDays(proposed, input.defaultTrainingDays) };
  }

  private explainPastPlan(): void {
    this.ask(() => this.steps.stepTo(START_DATE_STEP_INDEX), {
      title: tStr('Plan Scheduling'),
      message: tStr(
        "It looks like your plan's start and end date are in the past. Please select a plan date that will finish in the future.",
      ),
      primaryLabel: tStr('Change Start Date'),
    });
  }

  private ask(confirm: () => void, texts: Omit<Parameters<ModalService['basic']>[0], 'onPrimary'>): void {
    const onPrimary = () => {
      this.modals.close();
      confirm();
    };
    this.modals.basic({ ...texts, onPrimary });
  }

  /** Returns a function that tells whether the rider has stayed on the current page since then. */
  private watchPage(): () => boolean {
    const { moves } = this.steps;
    return () => !this.isDisposed && this.steps.moves === moves;
  }

  /** Runs one request for the page that shows. Its outcome is dropped when the rider has left that page. */
  private async request<Answer>(send: () => Promise<Answer>, take: (answer: Answer) => void): Promise<void> {
    if (this.isBusy) return;
    const isStillShown = this.watchPage();
    runInAction(() => (this.requestedAt = this.steps.moves));
    const finish = action((conclude: () => void) => {
      if (!isStillShown()) return;
      this.requestedAt = null;
      conclude();
    });
    await send().then(
      (answer) => finish(() => take(answer)),
      (failure: unknown) =>
        finish(() =>
          this.report(tStr('Your plan could not be prepared. Check your network, then try again.'), failure),
        ),
    );
  }

  private report(message: string, failure: unknown): void {
    this.logger.log(message, String(failure));
    this.banners.calendar.show(message, true);
  }
}
