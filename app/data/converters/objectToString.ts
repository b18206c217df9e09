import moment from 'moment';
import type { ColumnConverter } from '../tables/DatabaseTable';

/** The form in which the date library writes itself into JSON. */
const DATE_TIME = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/;

function reviveDateTime(_key: string, value: unknown): unknown {
  return typeof value === 'string' && DATE_TIME.test(value) ? moment.utc(value) : value;
}

/** Lists and records, as JSON text. */
export const objectToString: ColumnConverter<any> = {
  to: (stored) => JSON.parse(stored as string, reviveDateTime),
  from: (value) => JSON.stringify(value),
};
