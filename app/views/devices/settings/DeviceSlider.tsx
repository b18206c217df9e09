/*
 * Keeps a slider steady under the finger while the real value catches up. Each move updates the
 * held value and passes through a subject, which can thin the calls to the owner; letting go
 * reports the final value directly.
 */
import { SettingsSlider, type SettingsSliderProps } from '@app/components/inputs/SettingsSlider';
import { useEffect, useEffectEvent, useState } from 'react';
import { Subject, throttleTime } from 'rxjs';

export interface DeviceSliderProps extends Pick<
  SettingsSliderProps,
  'label' | 'valueText' | 'minimumValue' | 'maximumValue' | 'step' | 'style'
> {
  readonly actualValue: number;
  readonly throttle?: boolean;
  readonly onSelectedValueChanged: (value: number) => void;
}

const THROTTLE = 125;

/** A slider for a setting that changes with a delay. While it is dragged, it shows the chosen value instead. */
export function DeviceSlider({ actualValue, throttle = false, onSelectedValueChanged, ...rest }: DeviceSliderProps) {
  const [held, setHeld] = useState({ value: actualValue, actualValue });
  const [isDragging, setIsDragging] = useState(false);
  // Adjusts the state during render, so no frame shows the old value. If the device goes from 40
  // to 45 while the thumb is dragged to 60, `held` becomes 60 with 45 noted as seen. After the
  // drag, 60 stays until the next change of the device's value.
  if (held.actualValue !== actualValue) setHeld({ value: isDragging ? held.value : actualValue, actualValue });

  const [moves] = useState(() => new Subject<number>());
  const deliver = useEffectEvent((value: number) => onSelectedValueChanged(value));
  useEffect(() => {
    // The first move passes at once, later ones at most every 125 ms, and `trailing` makes sure
    // the last one is not dropped.
    const passed = throttle ? moves.pipe(throttleTime(THROTTLE, undefined, { trailing: true, leading: true })) : moves;
    const subscription = passed.subscribe((value) => deliver(value));
    return () => subscription.unsubscribe();
  }, [moves, throttle]);

  const move = (value: number) => {
    setHeld({ value, actualValue });
    moves.next(value);
  };
  const complete = (value: number) => {
    setIsDragging(false);
    onSelectedValueChanged(value);
  };
  return (
    <SettingsSlider
      {...rest}
      value={held.value}
      onValueChange={move}
      onSlidingStart={() => setIsDragging(true)}
      onSlidingComplete={complete}
    />
  );
}
