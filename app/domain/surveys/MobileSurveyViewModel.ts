import { inject } from '@app/core/container/inject';
import type { ProgressionId, SurveyWorkoutType } from '@app/core/enumerations';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import { type SurveyType, toClassificationType, toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { action, makeObservable, observable } from 'mobx';
import type { RowStub } from '../sync/ISyncService';
import { ISurveyResponseServiceType } from './rideOutcomes';
import type { SurveyOptionStub } from './surveyEndpoints';
import { flattenStubs, ISurveyOptionServiceType, type SurveyOption } from './SurveyOptionService';
import { SurveyQuestion } from './SurveyQuestion';
import { WorkoutClassificationService } from './WorkoutClassificationService';

export type SurveySection = 'loading' | 'survey' | 'confirmation' | 'workout-complete';

/** A rider who has just finished waits no longer than this for one attempt to have the ride classified. */
const CLASSIFICATION_PATIENCE_MS = 10_000;

/** The survey that follows a ride in the player. Each visit of the player has its own. Observable. */
export class MobileSurveyViewModel extends SurveyQuestion {
  /** Null until a survey has begun. */
  surveySection: SurveySection | null = null;

  private surveyOptionStubs: readonly SurveyOptionStub[] = [];

  constructor(
    private readonly classifier = inject(WorkoutClassificationService),
    private readonly responses = inject(ISurveyResponseServiceType),
    private readonly optionService = inject(ISurveyOptionServiceType),
    private readonly messageBus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'MobileSurveyViewModel'),
  ) {
    super();
    makeObservable<this, 'ask'>(this, {
      surveySection: observable,
      setSurveySection: action,
      clearSelection: action,
      ask: action,
    });
  }

  /** The stub of the picked option, which holds the levels that this answer leads to. */
  get selectedSurveyOptionStub(): SurveyOptionStub | null {
    return flattenStubs(this.surveyOptionStubs).find(({ id }) => id === this.tempSelectedSurveyOption?.id) ?? null;
  }

  /** The survey that fits the classification of the ride, and its options. The ride is sent twice at most. */
  async getSurveyToShow(rideId: string): Promise<{ survey: SurveyType | null; stubs: readonly SurveyOptionStub[] }> {
    const { classifier } = this;
    let survey = await this.inTime(classifier.getWorkoutClassification(rideId));
    const stubs = (await this.inTime(classifier.getSurveyOptionStubsForWorkout(rideId))) ?? [];
    // If the ride was classified only at the second attempt, the first answer was a guess.
    if (stubs.length > 0) survey = await classifier.getWorkoutClassification(rideId);
    void this.messageBus.publish(trackedAction('PostRideSurveyShow', survey));
    return { survey, stubs };
  }

  getSyncableStubs(stubs: readonly SurveyOptionStub[]): Promise<readonly RowStub[]> {
    return this.optionService.getSyncableStubs(stubs);
  }

  /** Resolves with whether the survey has begun. A survey without options is not begun, since it could not be left. */
  async begin(survey: SurveyType, zone: ProgressionId | null, stubs: readonly SurveyOptionStub[]): Promise<boolean> {
    const classification = toClassificationType(survey);
    const type = toSurveyWorkoutType(zone, classification);
    this.logger.logWithoutIndexing(
      `Preparing Survey modal data: surveyWorkoutType: ${type}, calculated from progressionId: ${zone} and classificationType: ${classification}`,
    );
    const options = await this.optionService.getFromStubs(stubs);
    if (options.length === 0) {
      const ids = flattenStubs(stubs).map(({ id }) => id);
      this.logger.logWithIndexing(`No Survey Options found for the following ids: [${ids.join(', ')}]`);
    }
    if (type === null || options.length === 0) return false;
    this.surveyOptionStubs = stubs;
    this.ask(type, options);
    return true;
  }

  /** For staff, who preview a survey without a classified ride. */
  async setSurveyOptionsByWorkoutType(type: SurveyWorkoutType): Promise<void> {
    this.ask(type, await this.optionService.getSurveyOptionsByWorkoutType(type));
  }

  /** The synchronisation holds back while the question is on screen. */
  setSurveySection(section: SurveySection | null): void {
    const [wasActive, isActive] = [this.surveySection === 'survey', section === 'survey'];
    this.surveySection = section;
    if (isActive !== wasActive)
      void this.messageBus.publish({ type: MessageTypes.ElicitingUserInput, value: isActive });
  }

  clearSelection(): void {
    this.tempSelectedSurveyOption = this.tempOtherText = this.parentSurveyId = null;
    this.showChildSurvey = this.otherSelected = false;
  }

  async saveSurveySelection(rideId: string | null): Promise<void> {
    const option = this.answer;
    if (!rideId) throw new Error('Ride guid cannot be null when saving survey response');
    if (!option) throw new Error('SurveyOption cannot be null when saving survey response');
    await this.responses.saveSurveyResponse(rideId, option, this.textToSave);
  }

  private ask(type: SurveyWorkoutType, options: readonly SurveyOption[]): void {
    this.surveyWorkoutType = type;
    this.options = options;
    this.clearSelection();
    this.setSurveySection('survey');
  }

  private inTime<Answer>(question: Promise<Answer>): Promise<Answer> {
    const limit = setTimeout(() => this.classifier.tryCancelClassificationRequest(), CLASSIFICATION_PATIENCE_MS);
    return question.finally(() => clearTimeout(limit));
  }
}
