import { inject } from '@app/core/container/inject';
import { type DateTime, getLocalNow } from '@app/core/dates/DateTime';
import { DATE_ID_FORMAT } from '@app/core/dates/days';
import { dayIdOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { type ColorThresholdSetting, DayColor } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { LatestOnly } from '@platform/scheduling/LatestOnly';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { observable, runInAction } from 'mobx';
import moment from 'moment-timezone';
import { MemberService } from '../member/MemberService';
import { emptyAtSignOut } from '../session/MemberCache';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { SyncActionName } from '../sync/ISyncService';
import { DaylampEndpoint, type DayRecord } from './DaylampEndpoint';

export interface DaylampStatus {
  /** The start of the day in the member's time zone. */
  readonly date: DateTime;
  readonly color: DayColor;
}

const WEEKS_AHEAD = 2;
/** The next year back is fetched when the rider comes within this many weeks of the earliest fetched day. */
const WEEKS_OF_MARGIN = 4;

/** What moves the levels can change the colours too. */
const BRINGS_TRAINING: readonly string[] = [SyncActionName.Full, SyncActionName.Rungmark];

/** The readiness colour of each day, as the web service rates it. The colours are not stored on the device. */
export class DaylampService {
  static readonly singleton = true;

  readonly statusMap = observable.map<string, DaylampStatus>({}, { deep: false });
  /** The earliest time that has been asked for. */
  private rangeStart: DateTime | null = null;
  private readonly changes = new LatestOnly();
  private readonly refreshes = new OneAtATime();

  constructor(
    private readonly endpoint = inject(DaylampEndpoint),
    private readonly members = inject(MemberService),
    bus = inject(MessageBus),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly logger = inject(TaggedLogger, 'DaylampService'),
  ) {
    emptyAtSignOut({ unloadService: () => this.clearStatusMap() });
    bus.subscribe(MessageTypes.SyncAction, ({ name, op }) => {
      if (op === 'Completed' && BRINGS_TRAINING.includes(name)) this.refreshInBackground();
    });
  }

  get isDaylampEnabled(): boolean {
    return this.settings.value(MemberSettingKey.isDlEnabled);
  }

  get isRedDayToday(): boolean {
    return this.statusMap.get(dayIdOf(todayOf(this.members)))?.color === DayColor.Red;
  }

  get isYellowDayToday(): boolean {
    return this.statusMap.get(dayIdOf(todayOf(this.members)))?.color === DayColor.Yellow;
  }

  getDayStatus(date: DateTime): DaylampStatus | null {
    return this.isDaylampEnabled ? (this.statusMap.get(getDayKey(date)) ?? null) : null;
  }

  async fetchDayStatus(date: DateTime): Promise<DaylampStatus | null> {
    await this.fetchPeriodStatuses(moment.tz(getDayKey(date), this.members.timezoneId));
    return this.getDayStatus(date);
  }

  /** Fetches the colours that are missing around the date and back to it, a year at a time. */
  async fetchPeriodStatuses(date: DateTime): Promise<void> {
    if (!this.isDaylampEnabled || !this.members.member) return;
    if (!this.rangeStart) await this.fetchYearBefore(date, date.clone().add(WEEKS_AHEAD, 'weeks'));
    while (this.rangeStart && date.diff(this.rangeStart, 'weeks') <= WEEKS_OF_MARGIN) {
      await this.fetchYearBefore(this.rangeStart);
    }
  }

  /** For screens, which do not wait for the colours. */
  fetchInBackground(date: DateTime): void {
    this.fetchPeriodStatuses(date).catch(this.logFailure);
  }

  refresh(): Promise<void> {
    this.rangeStart = null;
    return this.fetchPeriodStatuses(this.now);
  }

  /** Of changes in quick succession, only the last asks again, once the request before it has ended. */
  refreshInBackground(): void {
    const isLast = this.changes.begin();
    this.refreshes.run(async () => isLast() && (await this.refresh())).catch(this.logFailure);
  }

  clearStatusMap(): void {
    this.rangeStart = null;
    runInAction(() => this.statusMap.clear());
  }

  async fetchMemberConfig(): Promise<ColorThresholdSetting> {
    return (await this.endpoint.getMemberConfig()).setting;
  }

  async updateMemberConfig(setting: ColorThresholdSetting): Promise<ColorThresholdSetting> {
    return (await this.endpoint.setMemberConfig({ setting })).setting;
  }

  private get now(): DateTime {
    return getLocalNow(this.members.timezoneId);
  }

  /** Marks the range as fetched before the request, so that overlapping calls fetch it once. A failure resets it. */
  private async fetchYearBefore(date: DateTime, end = date): Promise<void> {
    const before = this.rangeStart;
    const start = (this.rangeStart = date.clone().subtract(1, 'year'));
    const { memberId, timezoneId } = this.members;
    try {
      const records = await this.endpoint.get(start, end);
      if (memberId !== this.members.memberId) return;
      this.setStatuses(records, timezoneId);
    } catch (failure) {
      if (this.rangeStart === start) this.rangeStart = before;
      throw failure;
    }
  }

  private setStatuses(records: readonly DayRecord[], timezoneId: string): void {
    runInAction(() => {
      for (const record of records) {
        const key = record.date.slice(0, DATE_ID_FORMAT.length);
        // A refresh repeats a year of colours, and only the days that changed should render again.
        if (this.statusMap.get(key)?.color !== record.color) this.statusMap.set(key, toStatus(record, timezoneId));
      }
    });
  }

  private readonly logFailure = (failure: unknown) => this.logger.log('The day colours were not fetched:', failure);
}

/** A year of colours arrives while the first screen starts, so a date is only parsed when somebody reads it. */
const toStatus = (record: DayRecord, timezoneId: string): DaylampStatus => ({
  ...record,
  get date() {
    return moment.tz(record.date, timezoneId);
  },
});

/** The calendar date that the value itself shows, whatever its zone. */
const getDayKey = (date: DateTime) => dayIdOf(toStoredDay(date));
