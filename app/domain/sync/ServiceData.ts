import { HttpClient } from '@app/api/HttpClient';
import { inject } from '@app/core/container/inject';
import { logFailureOf } from '@app/core/logging/failures';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { AxiosHeaders, type AxiosResponse } from 'axios';

/** The tables whose rows come from the rider, in the order in which they go back to a web service that has lost them. */
const RIDERS_TABLES = [
  'Member',
  'FitnessThreshold',
  'MemberBiometric',
  'MemberSetting',
  'WorkoutFavorite',
  'SurveyResponse',
  'SymptomTracking',
  'Annotation',
  'CalendarRecurrence',
  'PlannedActivity',
  'WorkoutRecord',
  'Activity',
] as const;

export type RidersTable = (typeof RIDERS_TABLES)[number];

const runOf = (mark: string) => mark.split('.')[0];
const changesOf = (mark: string) => Number(mark.split('.')[1]);

/**
 * Knows whether the web service still has the data that this device has seen there. Its file may be new, or a backup.
 * The device's rows would then look as if another device had deleted them, while they are the last copies.
 *
 * Each answer carries a mark: the id of the service's run, and the number of changes so far. A device that meets another
 * run asks once whether the data still holds all that it held at the last known mark. If not, the rider's tables are
 * owed to the web service, and no list of it is believed until they are back.
 */
export class ServiceData {
  static readonly singleton = true;
  private heard: string | null = null;
  private readonly turns = new OneAtATime();

  constructor(
    private readonly client = inject(HttpClient),
    private readonly settings = inject(GlobalSettingRepository),
    private readonly credentials = inject(ICredentialServiceType),
  ) {
    client.addResponseSniffer((response) => this.hear(response));
  }

  /** Call this before anything is concluded from an answer. Resolves with the tables that are owed. */
  follow(memberId: number): Promise<readonly RidersTable[]> {
    return this.turns.run(async () => {
      const [noted, owed] = await Promise.all([
        this.settings.getKey(memberId, GlobalSettingKeys.ServiceData),
        this.owedTables(memberId),
      ]);
      const known = noted?.value;
      const { heard } = this;
      if (!heard || heard === known) return owed;
      const isSameRun = !!known && runOf(known) === runOf(heard);
      // An answer from the client's memory can be older.
      if (isSameRun && changesOf(heard) < changesOf(known)) return owed;
      const isLost = !!known && !isSameRun && !(await this.isKnown(known));
      if (isLost) await this.settings.setList(memberId, GlobalSettingKeys.RowsOwedToService, RIDERS_TABLES);
      await this.settings.setKey(memberId, GlobalSettingKeys.ServiceData, this.heard);
      return isLost ? RIDERS_TABLES : owed;
    });
  }

  owedTables(memberId: number): Promise<RidersTable[]> {
    return this.settings.getList(memberId, GlobalSettingKeys.RowsOwedToService);
  }

  /** Whether rows of this table go back before anything is concluded from the latest answer. */
  async owes(memberId: number, table: RidersTable): Promise<boolean> {
    return (await this.follow(memberId)).includes(table);
  }

  async settle(memberId: number, table: RidersTable): Promise<void> {
    const owed = (await this.owedTables(memberId)).filter((each) => each !== table);
    await this.settings.setList(memberId, GlobalSettingKeys.RowsOwedToService, owed);
  }

  private hear({ headers, config }: AxiosResponse): void {
    const mark = AxiosHeaders.from(headers as AxiosHeaders).get('Velantor-Data');
    if (typeof mark !== 'string' || !/^[\da-f-]+\.\d+$/.test(mark)) return;
    this.heard = mark;
    const { memberId } = this.credentials;
    // A backup from before this change lacks something that the device is about to count as sent.
    if (config.method !== 'get' && memberId !== null) {
      logFailureOf(this.follow(memberId), 'The state of the web service was not noted');
    }
  }

  private async isKnown(mark: string): Promise<boolean> {
    const { data } = await this.client.post<{ isKnown: boolean }>('v1/knowndata', { mark }, { camelCase: true });
    return data.isKnown;
  }
}
