/*
 * Reads and writes the settings, endpoint and debug switches behind the administrators' tools. The
 * getters take their values from the injected services on each read, so no second copy is held
 * here that could fall out of step. Changes that return a promise pass through report, which turns
 * the result into a banner. The server debug switch is the exception: it is set directly and
 * reports nothing.
 */
import { EndpointService } from '@app/api/environment/EndpointService';
import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import { inject } from '@app/core/container/inject';
import { type DateTime, utcNow } from '@app/core/dates/DateTime';
import type { OndeckCategory } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { SurveyType } from '@app/core/training/surveyTypes';
import { MemberService } from '@app/domain/member/MemberService';
import { OFFLINE_LOGIN_DAYS, OfflineAllowance } from '@app/domain/member/OfflineAllowance';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { HowWouldYouLikeToTrain, type StoredSuggestions } from '@app/domain/settings/MemberSettings';

/**
 * Links the texts shown in the picker with the survey types that are stored. The two names can
 * differ: 'CutShort' is saved as SurveyType.CutShortPass.
 */
const SURVEYS: ReadonlyMap<string, SurveyType> = new Map([
  ['Pass', SurveyType.Pass],
  ['SuperPass', SurveyType.SuperPass],
  ['Struggle', SurveyType.Struggle],
  ['CutShort', SurveyType.CutShortPass],
  ['Fail', SurveyType.Fail],
]);
/**
 * A Map keeps insertion order, so the picker lists the options as they are written above.
 */
export const classificationOptions = [...SURVEYS.keys()];

/** What the administrators' tools read and change. The texts of these tools stay in English. */
export class AdminViewModel {
  constructor(
    readonly settings = inject(IMemberSettingServiceType),
    private readonly members = inject(MemberService),
    private readonly online = inject(OnlineService),
    private readonly endpoints = inject(EndpointService),
    private readonly offlineAllowance = inject(OfflineAllowance),
    private readonly banners = inject(BannerService),
    private readonly logger = inject(TaggedLogger, 'AdminSettings'),
  ) {}

  /**
   * The setting holds a survey type and the picker needs its text, so the map is searched
   * backwards: a stored SurveyType.Struggle gives 'Struggle'. Without a matching override the
   * result is null.
   */
  get selectedClassification(): string | null {
    const survey = this.settings.value(MemberSettingKey.OverrideClassification);
    return classificationOptions.find((option) => SURVEYS.get(option) === survey) ?? null;
  }

  /** Any text outside the list removes the override. */
  setClassification(option: string): Promise<void> {
    const survey = SURVEYS.get(option) ?? null;
    return this.report(
      this.settings.addOrUpdate(MemberSettingKey.OverrideClassification, survey, { highPriority: true }),
    );
  }

  get debugServerUnavailable(): boolean {
    return this.online.serverIsAvailableDebugEnabled;
  }

  toggleDebugServerUnavailable(): void {
    this.online.setServerIsAvailableDebug(!this.debugServerUnavailable);
  }

  /**
   * Stores null under the key instead of removing the entry. The success text is shown only once
   * the write has succeeded.
   */
  reset(key: MemberSettingKey, success: string): Promise<void> {
    return this.report(this.settings.addOrUpdate(key, null), success);
  }

  /** Every path but the quick workouts leads to a plan, so the checklist asks for one again. */
  setTrainingPath(path: HowWouldYouLikeToTrain | null): Promise<void> {
    // Both writes form one promise, so the user gets one report. The checklist flag goes first; if
    // that write rejects, the path stays as it was. Clearing the path with null also resets the
    // flag, since null differs from Ondeck.
    const save = async () => {
      if (path !== HowWouldYouLikeToTrain.Ondeck)
        await this.settings.addOrUpdate(MemberSettingKey.GettingStartedSkipTrainingPlan, false);
      await this.settings.addOrUpdate(MemberSettingKey.HowWouldYouLikeToTrain, path);
    };
    return this.report(save());
  }

  get suggestions(): StoredSuggestions {
    return this.settings.value(MemberSettingKey.SuggestedWorkouts);
  }

  /**
   * The suggestions are stored as one object, so the others are copied along; writing the category
   * alone would drop them.
   */
  setRecommendedCategory(recommendedCategory: OndeckCategory | null): Promise<void> {
    return this.report(
      this.settings.addOrUpdate(MemberSettingKey.SuggestedWorkouts, { ...this.suggestions, recommendedCategory }),
    );
  }

  get endpointDisplayOptions(): string[] {
    return this.endpoints.overrides;
  }

  /**
   * Without an override the picker shows 'Prod'.
   */
  get displayEndpoint(): string {
    return this.endpoints.override ?? 'Prod';
  }

  setEndpoint(name: string): Promise<void> {
    return this.report(this.endpoints.set(name), 'Successfully Changed Endpoint (Restart App)');
  }

  clearEndpoint(): Promise<void> {
    return this.report(this.endpoints.clear(), 'Successfully Cleared Endpoint (Restart App)');
  }

  /**
   * One day more than the limit, so the allowance is surely used up: a limit of 30 days would give
   * a start 31 days ago. It is computed from the current time on each read.
   */
  get expiredOfflineStart(): DateTime {
    return utcNow().subtract(OFFLINE_LOGIN_DAYS + 1, 'days');
  }

  /**
   * Does nothing when no member is signed in. Success shows no banner, because no text is passed.
   */
  async expireOfflineSignIn(): Promise<void> {
    const { member } = this.members;
    if (member) await this.report(this.offlineAllowance.setStart(member.id, this.expiredOfflineStart));
  }

  /** Work fails by rejecting, or by resolving with false. */
  async report(work: Promise<boolean | void>, success?: string): Promise<void> {
    // A rejection is logged and becomes false, so both kinds of failure meet in the check below
    // and callers need no catch of their own.
    const result = await work.catch((failure: unknown) => {
      this.logger.log('A tool failed:', failure);
      return false;
    });
    // Compared with false exactly, because work that resolves with nothing has succeeded.
    if (result === false) this.banners.calendar.show('The Change Failed', true);
    else if (success) this.banners.calendar.show(success);
  }
}
