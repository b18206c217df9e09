import type { CSSProperties } from 'react';
import './controls.css';

export interface RangeInputProps {
  readonly label: string;
  readonly value: number;
  readonly minimumValue: number;
  readonly maximumValue: number;
  readonly step: number;
  readonly disabled?: boolean;
  /** What a screen reader says in place of the bare number. */
  readonly valueText?: string;
  readonly colors: { readonly filled: string; readonly track: string; readonly thumb: string };
  readonly onValueChange: (value: number) => void;
  /** These two frame a drag. The keyboard changes the value without them. */
  readonly onSlidingStart?: () => void;
  readonly onSlidingComplete?: (value: number) => void;
}

/** The browser's own slider, which works by finger, mouse, keyboard and screen reader. */
export function RangeInput(props: RangeInputProps) {
  const { value, minimumValue, maximumValue, colors, onSlidingComplete } = props;
  const share = (100 * (value - minimumValue)) / (maximumValue - minimumValue);
  const style = {
    '--thumb': colors.thumb,
    '--filled': colors.filled,
    '--track': colors.track,
    '--share': `${share}%`,
  } as CSSProperties;
  return (
    <input
      type="range"
      className="range-input"
      style={style}
      aria-label={props.label}
      aria-valuetext={props.valueText}
      min={minimumValue}
      max={maximumValue}
      step={props.step}
      disabled={props.disabled}
      value={value}
      onChange={({ currentTarget }) => props.onValueChange(currentTarget.valueAsNumber)}
      onPointerDown={props.onSlidingStart}
      onPointerUp={({ currentTarget }) => onSlidingComplete?.(currentTarget.valueAsNumber)}
      onPointerCancel={({ currentTarget }) => onSlidingComplete?.(currentTarget.valueAsNumber)}
    />
  );
}
