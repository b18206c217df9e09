import type { DateTime, Duration } from '@app/core/dates/DateTime';

type Sent<Value> = Value extends DateTime | Duration ? string : Value;

/** A row as it travels between device and web service: its dates and durations are texts. */
export type ModelOf<Row> = { [Name in keyof Row]: Sent<Row[Name]> };

/** The same for the resources whose fields begin with a capital. */
export type CapitalisedModelOf<Row> = { [Name in keyof Row & string as Capitalize<Name>]: Sent<Row[Name]> };

/** The same where the web service knows the owner from the request. */
export type OwnModelOf<Row> = Omit<ModelOf<Row>, 'isSynchronized' | 'memberId'>;
