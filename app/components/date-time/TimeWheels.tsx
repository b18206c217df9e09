/*
 * Lets the rider turn an hour, a minute and a half of the day, and hands on the result when the
 * wheels go away. The state starts from the `time` prop and does not follow it later; each wheel
 * replaces its own part of it. Both toolbar buttons only close the picker, and the time is
 * reported by unmounting.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Button from '../buttons/Button';
import { PickerService } from '../picker/PickerService';
import { colors } from '../theme/colors';
import { safeArea } from '../theme/safeArea';
import { useSubscribeToLanguageChanges } from '../translation/useSubscribeToLanguageChanges';
import type { TwelveHourTime } from './getDisplayTime';
import { Wheel, WHEEL_ROW_HEIGHT, WHEEL_ROWS } from './Wheel';

const twoDigits = (value: number) => String(value).padStart(2, '0');
/**
 * The first row is "01", so a row's index is its hour less one: 12 sits at index 11.
 */
const hours = Array.from({ length: 12 }, (_, index) => twoDigits(index + 1));
const minutes = Array.from({ length: 60 }, (_, index) => twoDigits(index));
const halves = ['AM', 'PM'] as const;

export interface TimeWheelsProps {
  readonly time: TwelveHourTime;
  /** Called once with the chosen time when the wheels unmount, however they were closed. */
  readonly onLeave: (time: TwelveHourTime) => void;
}

export function TimeWheels({ time: initial, onLeave }: TimeWheelsProps) {
  useSubscribeToLanguageChanges();
  const picker = useContainer(PickerService);
  const [time, setTime] = useState(initial);
  // The cleanup below is made on the first render. As an effect event, `leave` still sees the
  // latest `time`, where a plain closure would report the one the wheels opened with.
  const leave = useEffectEvent(() => onLeave(time));
  useEffect(() => () => leave(), []);

  // Merges into the last state, not the rendered one, so that two turns before the next render
  // both count.
  const turn = (part: Partial<TwelveHourTime>) => setTime((last) => ({ ...last, ...part }));
  return (
    <View style={safeArea('Bottom')}>
      <View style={styles.toolbar}>
        <Button type="basic" text={tStr('Cancel')} onPress={picker.close} />
        <Button type="basic" text={tStr('Confirm')} onPress={picker.close} />
      </View>
      <View style={styles.wheels}>
        <View style={styles.band} />
        <Wheel
          label={tStr('Hour')}
          options={hours}
          index={time.hour - 1}
          onIndexChange={(index) => turn({ hour: index + 1 })}
        />
        <Wheel
          label={tStr('Minute')}
          options={minutes}
          index={time.minute}
          onIndexChange={(minute) => turn({ minute })}
        />
        <Wheel
          label={tStr('AM or PM')}
          options={halves}
          index={halves.indexOf(time.half)}
          onIndexChange={(index) => turn({ half: halves[index] })}
        />
      </View>
    </View>
  );
}

/**
 * The band lies on the middle row: with 5 rows of 44 it starts at (5 - 1) / 2 * 44 = 88.
 */
const styles = StyleSheet.create({
  toolbar: { flexDirection: 'row', justifyContent: 'space-between', backgroundColor: colors.grey4 },
  wheels: { flexDirection: 'row', justifyContent: 'center' },
  band: {
    position: 'absolute',
    top: ((WHEEL_ROWS - 1) / 2) * WHEEL_ROW_HEIGHT,
    left: 16,
    right: 16,
    height: WHEEL_ROW_HEIGHT,
    borderRadius: 2,
    backgroundColor: colors.grey5,
  },
});
