/*
 * Asks the web service for the date of the member's last FTP change and parses the text it answers
 * with into a `DateTime`.
 */
import { Endpoint } from '@app/api/Endpoint';
import type { DateTime } from '@app/core/dates/DateTime';
import { parseInstant } from '../entities/modelFields';

export class PersonalRecordEndpoint extends Endpoint {
  readonly path = 'v1/personalrecord';

  /** When the member's FTP last changed. */
  async getFtpChange(signal?: AbortSignal): Promise<DateTime> {
    const { data } = await this.client.get<{ ChangeDate: string }>(`${this.path}/ftp-change`, { signal });
    return parseInstant(data.ChangeDate);
  }
}
