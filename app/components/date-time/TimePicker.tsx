/*
 * Lets the rider tick a box to have a time of day and then choose it on wheels in a picker. The
 * caller owns the duration, and the field shows what it passes in. Kept here are the tick and the
 * twelve-hour form that the wheels start from; both handlers update their state and report to the
 * caller.
 */
import { useContainer } from '@app/core/container/useContainer';
import { type Duration, durationOf, isDuration } from '@app/core/dates/DateTime';
import { useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { Checkbox } from '../inputs/Checkbox';
import { PickerInput } from '../picker/PickerInput';
import { PickerService } from '../picker/PickerService';
import { getDisplayTime, toDuration, toTwelveHours, type TwelveHourTime } from './getDisplayTime';
import { TimeWheels } from './TimeWheels';

export interface TimePickerProps {
  /** The title of the time field. */
  readonly title?: string;
  readonly isDisabled?: boolean;
  /** Since midnight. */
  readonly duration?: Duration | null;
  readonly checkboxLabel?: string;
  readonly accessibilityCheckboxLabel?: string;
  /** Receives null when there is to be no time. */
  readonly onDurationChange?: (duration: Duration | null) => void;
}

/** A time of day that may be left out. */
export function TimePicker(props: TimePickerProps) {
  const { title, isDisabled = false, duration, checkboxLabel, accessibilityCheckboxLabel, onDurationChange } = props;
  const picker = useContainer(PickerService);
  // The duration sets the tick and the wheels' time on mount only; after that `tick` and `choose`
  // change them.
  const [isTicked, setIsTicked] = useState(isDuration(duration));
  const [time, setTime] = useState(() => toTwelveHours(duration));
  // Ticking the box without a duration reports zero, which is midnight.
  const current = isDuration(duration) ? duration : durationOf(0);

  // Unticking reports null, and the time field disappears with the tick.
  const tick = (isNowTicked: boolean) => {
    onDurationChange?.(isNowTicked ? current : null);
    setIsTicked(isNowTicked);
  };
  // Runs when the wheels report on leaving. The chosen form is kept for the next opening, and the
  // caller gets it as a duration since midnight.
  const choose = (chosen: TwelveHourTime) => {
    setTime(chosen);
    onDurationChange?.(toDuration(chosen));
  };
  // The wheels get the time as it stands at the press.
  const open = () =>
    picker.open({
      component: TimeWheels,
      props: { time, onLeave: choose },
      config: { title, alwaysOnTop: true, onPressOutside: picker.close },
    });
  return (
    <View style={styles.rows}>
      <Checkbox
        isChecked={isTicked}
        onChange={tick}
        disabled={isDisabled}
        label={checkboxLabel}
        accessibilityLabel={accessibilityCheckboxLabel ?? checkboxLabel}
      />
      {isTicked && (
        <TouchableOpacity
          accessibilityRole="button"
          accessibilityLabel={`${title ?? ''} ${getDisplayTime(duration)}`.trim()}
          aria-haspopup="dialog"
          disabled={isDisabled}
          onPress={open}
        >
          <PickerInput label={title} value={getDisplayTime(duration)} />
        </TouchableOpacity>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 16 },
});
