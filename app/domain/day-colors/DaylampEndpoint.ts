/*
 * Fetches the day colours of a period, and reads or changes the member's colour threshold setting.
 * `DaylampService` turns the records into statuses.
 */
import { Endpoint, listOf } from '@app/api/Endpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import type { ColorThresholdSetting, DayColor } from '@app/core/enumerations';

export interface DayRecord {
  /** Wall time in the member's zone, without an offset. */
  readonly date: string;
  readonly color: DayColor;
}

interface MemberConfig {
  readonly setting: ColorThresholdSetting;
}

export class DaylampEndpoint extends Endpoint {
  readonly path = 'v1/daylampcolors';

  async get(startDate: DateTime, endDate: DateTime, signal?: AbortSignal): Promise<DayRecord[]> {
    // `toISOString` converts to UTC, so the bounds travel as instants: midnight of 15 June 2024 in
    // Los Angeles is sent as 07:00Z.
    const params = { startDate: startDate.toISOString(), endDate: endDate.toISOString() };
    return listOf(await this.client.get<DayRecord[]>(this.path, { params, camelCase: true, signal }));
  }

  async getMemberConfig(signal?: AbortSignal): Promise<MemberConfig> {
    return (await this.client.get<MemberConfig>(`${this.path}/member-config`, { camelCase: true, signal })).data;
  }

  /**
   * Resolves with the setting in the web service's answer, which `DaylampService` passes on
   * instead of the one it sent.
   */
  async setMemberConfig(body: MemberConfig, signal?: AbortSignal): Promise<MemberConfig> {
    return (await this.client.post<MemberConfig>(`${this.path}/member-config`, body, { camelCase: true, signal })).data;
  }
}
