/*
 * Edits a duration as hours, minutes and seconds. `DurationPartsInput` keeps no state and reports
 * changed parts; `DurationInput` wraps it for callers that hold a single duration, converting both
 * ways and remembering the parts as typed. Parts are normalised only when a field reports its
 * final value.
 */
import type { Duration } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import moment from 'moment';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { WholeNumberInput } from '../inputs/NumberInput';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';

/** A part that is null shows as an empty field. */
export interface DurationParts {
  readonly hours: number | null;
  readonly minutes: number | null;
  readonly seconds: number | null;
}

/** Whole days are left out, as on a clock. */
export function toDurationParts(duration: Duration | null | undefined): DurationParts {
  // `||` turns zero into null as well, so a zero part shows as an empty field. A missing duration
  // gives three nulls.
  return {
    hours: duration?.hours() || null,
    minutes: duration?.minutes() || null,
    seconds: duration?.seconds() || null,
  };
}

/**
 * Empty parts count as zero, so three empty fields make a duration of zero and not null.
 */
function fromDurationParts({ hours, minutes, seconds }: DurationParts): Duration {
  return moment.duration({ hours: hours ?? 0, minutes: minutes ?? 0, seconds: seconds ?? 0 });
}

const LONGEST = moment.duration({ hours: 23, minutes: 59, seconds: 59 });

/** 90 minutes are an hour and a half. */
function carryOver(parts: DurationParts): DurationParts {
  // Moment carries the excess upwards: 90 minutes come back as 1 hour and 30 minutes. 23 hours and
  // 90 minutes would be 24:30, which is over the limit and becomes 23:59:59.
  const duration = fromDurationParts(parts);
  return toDurationParts(duration > LONGEST ? LONGEST : duration);
}

interface FieldEvents {
  readonly onFocus?: () => void;
  readonly onBlur?: () => void;
}

export interface DurationPartsInputProps extends FieldEvents {
  readonly parts: DurationParts;
  readonly onPartsChange: (parts: DurationParts) => void;
}

export function DurationPartsInput({ parts, onPartsChange, ...events }: DurationPartsInputProps) {
  useSubscribeToLanguageChanges();
  // Only the hours get a `max`. Minutes and seconds may pass 59, since `carryOver` moves the
  // excess on.
  const field = (part: keyof DurationParts, label: string, testID: string, max?: number) => (
    <WholeNumberInput
      {...events}
      label={label}
      style={styles.part}
      placeholder="0"
      testID={testID}
      max={max}
      number={parts[part]}
      onNumberChange={(value, isFinal) => {
        // While typing goes on the parts are passed as they are, or the number would change under
        // the rider's fingers.
        const changed = { ...parts, [part]: value };
        onPartsChange(isFinal ? carryOver(changed) : changed);
      }}
    />
  );
  return (
    <View style={styles.row}>
      {field('hours', tStr('Hours'), 'hourInput', 23)}
      {field('minutes', tStr('Min'), 'minuteInput')}
      {field('seconds', tStr('Sec'), 'secondInput')}
    </View>
  );
}

export interface DurationInputProps extends FieldEvents {
  readonly value: Duration | null | undefined;
  readonly onValueChange: (value: Duration) => void;
}

export function DurationInput({ value, onValueChange, ...events }: DurationInputProps) {
  // The typed parts are kept, or 90 in the minutes would spill into the hours before the field is left.
  const [typed, setTyped] = useState<DurationParts | null>(null);
  // The typed parts count only while they add up to `value`. 90 minutes and 1:30 are both
  // 5,400,000 ms, so 90 stays in view; once the caller sets another duration, the parts are taken
  // from that instead.
  const isCurrent = typed && fromDurationParts(typed).asMilliseconds() === value?.asMilliseconds();
  const change = (parts: DurationParts) => {
    setTyped(parts);
    onValueChange(fromDurationParts(parts));
  };
  return <DurationPartsInput {...events} parts={isCurrent ? typed : toDurationParts(value)} onPartsChange={change} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  part: { minWidth: 'auto' },
});
